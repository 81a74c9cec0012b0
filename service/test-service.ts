/*
 * Starts a real service for one test and talks to it over HTTP and WebSocket. startTestService
 * makes the folder, starts the service and books its removal; join then adds an account and signs
 * it in, and the tokens it returns go into send or listen. The service lives until the test ends,
 * so it has to be started from within a test.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { WebSocket } from "ws";
import type { TokenPair } from "@/server/api/records";
import { type RunningService, type ServiceOptions, startService } from "./index";

export interface Answer {
  status: number;
  // biome-ignore lint/suspicious/noExplicitAny: tests look into whatever came
  body: any;
  headers: Headers;
}

export interface Person extends TokenPair {
  id: string;
  login: string;
  device: string;
}

/** A service of its own for one test, with the few calls that every test needs. */
export class TestService {
  constructor(readonly service: RunningService) {}

  /**
   * A refusal comes back as an Answer with its status and doesn't throw. `host` picks one of the
   * service's origins by index.
   */
  async send(method: string, path: string, body?: unknown, token = "", host = 0): Promise<Answer> {
    // A form gets no Content-Type from here: fetch has to set it itself, with the boundary that
    // separates the parts.
    const isForm = body instanceof FormData;
    const response = await fetch(`${this.service.origins[host]}/api${path}`, {
      method,
      headers: {
        Authorization: `Bearer ${token}`.trim(),
        ...(!isForm && { "Content-Type": "application/json" }),
      },
      body: isForm ? body : body === undefined ? null : JSON.stringify(body),
    });
    // Read as text first, because parsing an empty body as JSON would throw.
    const text = await response.text();
    return {
      status: response.status,
      body: text === "" ? null : JSON.parse(text),
      headers: response.headers,
    };
  }

  async join(login: string, device = `${login}-1`): Promise<Person> {
    const { id } = await this.service.addAccount({ login, password: "secret-1" });
    return { id, login, device, ...this.service.signIn(id, { device_id: device, device_name: device }) };
  }

  /** Collects what comes until the socket closes. */
  async listen({ id, access }: Pick<Person, "id" | "access">): Promise<Listener> {
    // Replaces only the first "http", so https would become wss.
    const url = `${this.service.origins[3]?.replace("http", "ws")}/ws/user/${id}/?token=${access}`;
    const socket = new WebSocket(url);
    const frames: Array<Record<string, unknown>> = [];
    // Attached before the socket opens, so that a frame sent right at the start isn't missed.
    socket.on("message", (text) => frames.push(JSON.parse(String(text))));
    const closed = new Promise<void>((resolve) => socket.on("close", () => resolve()));
    await new Promise((resolve, reject) => {
      socket.on("open", resolve);
      // Fails the call if the connection can't be made. After opening, the reject has no effect,
      // but the handler still keeps a late error from being thrown as unhandled.
      socket.on("error", reject);
    });
    // `frames` is the live array: it goes on growing after this returns.
    return { socket, frames, closed };
  }
}

export interface Listener {
  socket: WebSocket;
  frames: Array<Record<string, unknown>>;
  closed: Promise<void>;
}

export async function startTestService(options: Partial<ServiceOptions> = {}): Promise<TestService> {
  const folder = options.folder ?? mkdtempSync(join(tmpdir(), "ovk-service-"));
  // The order matters: a caller may replace `print`, but `folder` comes after the options so that
  // an undefined one can't undo the choice above. Settings are merged, so naming one keeps the
  // default of the other.
  const service = await startService({
    print: () => {},
    ...options,
    folder,
    settings: { passwordCost: 16, ...options.settings },
  });
  // Booked only after a successful start, so a start refused because the folder is in use doesn't
  // delete the folder of the service that holds it.
  onTestFinished(async () => {
    // Closes first, since closing still writes to the folder. Tests that closed the service
    // themselves come through here a second time.
    await service.close();
    rmSync(folder, { recursive: true, force: true });
  });
  return new TestService(service);
}
