import type { Context, Hono } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import type { Store } from "./store";

/** Who asks: taken from the access token, never from the body. */
export interface Caller {
  userId: string;
  /** Empty for a session without a device entry. */
  deviceId: string;
}

export type Env = { Variables: { caller: Caller | null } };
export type Api = Hono<Env>;

/** What every resource works with. */
export interface Service {
  store: Store;
  /** The one form of times: UTC with milliseconds; strictly rising, since the client compares and pages by them. */
  now(): string;
  /**
   * Sends `{type: outer, data}` to every socket of these users. `exceptDevice` leaves out the device that caused it.
   */
  push(
    userIds: Iterable<string>,
    data: { type: string; [field: string]: unknown },
    options?: { outer?: "notification" | "new_message"; exceptDevice?: string },
  ): void;
  isOnline(userId: string): boolean;
  /** Handles frames that a client sends, by their `type`; the sender is the socket's owner. */
  onFrame(type: string, handler: (sender: Caller, frame: Record<string, unknown>) => void): void;
  /** A signed address of a storage key that the caller may see. */
  signMedia(key: string): string;
}

/** A resource adds its routes under `/api`. */
export type Resource = (api: Api, service: Service) => void;

/** Ends a request with the server's error form. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly body: Record<string, unknown>,
  ) {
    super(JSON.stringify(body));
  }
}

/** Refuses with a text that the client shows unchanged. */
export function refuse(status: ContentfulStatusCode, error: string): never {
  throw new Refusal(status, { error });
}

/** The caller, or a 401. */
export function callerOf(c: Context<Env>): Caller {
  const caller = c.get("caller");
  if (!caller) throw new Refusal(401, { detail: "Учётные данные не были предоставлены." });
  return caller;
}

/** The JSON body as an object; anything else reads as an empty one. */
export async function bodyOf(c: Context<Env>): Promise<Record<string, unknown>> {
  const body: unknown = await c.req.json().catch(() => null);
  return body !== null && typeof body === "object" && !Array.isArray(body)
    ? (body as Record<string, unknown>)
    : {};
}

export function textOf(body: Record<string, unknown>, key: string): string {
  const value = body[key];
  return typeof value === "string" ? value : "";
}
