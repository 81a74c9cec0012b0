import type { Context, Hono } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import type { AppVersionFile } from "@/server/api/records";
import type { Files } from "./files";
import type { FrameHandler, Live } from "./live";
import type { Mailbox } from "./mail";
import type { ObsPages } from "./obs-pages";
import type { Sessions } from "./sessions";
import type { Store } from "./store";

/** Who asks: taken from the access token, never from the body. */
export interface Caller {
  userId: string;
  /** Empty for a session without a device entry. */
  deviceId: string;
  sessionId: string;
}

export interface Env {
  Bindings: {
    /** Which of the five ports was asked: mirrors 0 to 2, primary 3, backup 4. */
    host: number;
    incoming: import("node:http").IncomingMessage;
  };
  Variables: {
    caller: Caller | null;
    /** Why a token that was sent doesn't count. */
    tokenFault: string;
    /** A test wants this answer without the permission for other origins. */
    isClosedToPages: boolean;
  };
}
export type Api = Hono<Env>;

/** What a developer or a test may change while the service runs. */
export interface Settings {
  /** Life of new access tokens. */
  accessTokenSeconds: number;
  /** Bytes of one uploaded file. */
  uploadLimit: number;
  /** How long the service "works" on a file sent with `compress`. */
  processingMs: number;
  /** The next chunk with this index is confirmed, yet not kept: what a bad disk or a bad host does. */
  loseChunk: number | null;
  /** A server that has never heard of `client_id`: stores every try, and names none. */
  ignoresClientId: boolean;
  /** scrypt's N for new passwords; tests take a small one. */
  passwordCost: number;
  /** How long a call rings. */
  callRingMs: number;
  /** Somebody whose page is gone for this long has left the call. */
  callGoneMs: number;
  /** Whose page says nothing for this long may speak through another one: clients in a call speak every 8 s. */
  callSilentMs: number;
  /** Plays a bad network for the frames of calls: how much later each comes, and whether it comes twice. */
  callFrames: { lateMs: number; twice: boolean };
  /** A broadcast page that is away for this long counts as closed. */
  obsPageGoneMs: number;
  /** What `/apk/version.json` offers: the client's own version means "nothing new". */
  newestApp: AppVersionFile;
  /** Where the share links in the sample data lead: the address of the page. */
  webHost: string;
}

/** What happens in one resource and concerns others. */
interface Happenings {
  /** The account is gone: everything of it goes as well. */
  accountDeleted: [userId: string];
  /** The first active device appeared or the last one went. */
  presence: [userId: string, online: boolean];
  /** One page of somebody has connected. */
  socketOpened: [caller: Caller, socket: string];
  /** The page's connection is gone, for good or for a moment. */
  socketClosed: [caller: Caller, socket: string];
  /** These people have left the chat. Before a chat is deleted: all of its members. */
  membersGone: [chatId: string, userIds: string[]];
  /** The user's secret-chat keys went to another device: the partners of these chats get a line. */
  keysMoved: [userId: string, chatIds: string[]];
  /** Everything was forgotten: what a resource holds in memory must go too. */
  reset: [];
  /** The service is about to stop: no timer may write after its last save. */
  closing: [];
}

/** What every resource works with. */
export interface Service {
  store: Store;
  settings: Settings;
  sessions: Sessions;
  live: Live;
  obsPages: ObsPages;
  files: Files;
  mail: Mailbox;
  /** The primary host's address; known once it listens. */
  address(): string;
  /** The one form of times: UTC with milliseconds; strictly rising, since the client compares and pages by them. */
  now(): string;
  /**
   * Sends `{type: outer, data}` to every socket of these users, whoever caused it: a request doesn't say which of a
   * browser's tabs it came from, and the others have to hear of it.
   */
  push(
    userIds: Iterable<string>,
    data: { type: string; [field: string]: unknown },
    options?: { outer?: "notification" | "new_message" },
  ): void;
  isOnline(userId: string): boolean;
  /** Handles frames that a client sends, by their `type`; the sender is the socket's owner. */
  onFrame(type: string, handler: FrameHandler): void;
  /** A signed address of a storage key that the caller may see, for the `signed` table of a record. */
  signMedia(key: string): string;
  /** A resource whose records name storage keys says here who may see them; the uploader always may. */
  allowMedia(check: (userId: string, key: string) => boolean): void;
  on<K extends keyof Happenings>(what: K, handler: (...details: Happenings[K]) => void): void;
  tell<K extends keyof Happenings>(what: K, ...details: Happenings[K]): void;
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
  if (!caller) throw new Refusal(401, { detail: c.get("tokenFault") || "Сначала войдите в аккаунт" });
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
