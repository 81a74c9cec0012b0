/*
 * Lets tests act as people who use a service. `meet` starts the service and returns one connected
 * `Guest` per login; a guest's requests carry its own access token, while what the service pushes
 * gathers in the frames of the listener opened by `connect`. `frames`, `events` and `types` empty
 * that buffer, whereas `event` leaves it as it is, so the order in which a test looks decides what
 * a later look still finds.
 */
import { expect, vi } from "vitest";
import type { Chat, Message, ProfileRecord } from "@/server/api/records";
import type { Settings } from "../context";
import { type Answer, type Listener, type Person, startTestService, type TestService } from "../test-service";

/** Long enough for a busy machine; what is waited for comes within milliseconds. */
const PATIENCE = { interval: 5, timeout: 5000 };

type Data = { type: string } & Record<string, unknown>;

/** Somebody who uses the service in a test: calls that must succeed, and the events that reached them. */
export class Guest {
  /**
   * Unset until `connect` has run. Before that `sendFrame` silently does nothing, while `frames`
   * and `event` throw.
   */
  #listener: Listener | undefined;

  constructor(
    private readonly at: TestService,
    readonly person: Person,
  ) {}

  get id(): string {
    return this.person.id;
  }

  ask(method: string, path: string, body?: unknown): Promise<Answer> {
    return this.at.send(method, path, body, this.person.access);
  }

  async askWith(method: string, path: string, headers: Record<string, string>): Promise<Answer> {
    const response = await fetch(`${this.at.service.origins[0]}/api${path}`, {
      method,
      headers: { Authorization: `Bearer ${this.person.access}`, ...headers },
    });
    // A 304 or 204 has no text, and parsing that as JSON would throw, so an empty answer becomes
    // null.
    const text = await response.text();
    return { status: response.status, body: text ? JSON.parse(text) : null, headers: response.headers };
  }

  // biome-ignore lint/suspicious/noExplicitAny: tests look into whatever came
  async call(method: string, path: string, body?: unknown): Promise<any> {
    const answer = await this.ask(method, path, body);
    // The method, path and body go into the assertion message, so a failed call shows what the
    // service answered and not just its status.
    expect(answer, `${method} ${path}: ${JSON.stringify(answer.body)}`).toMatchObject({
      status: expect.toSatisfy((status: number) => status >= 200 && status < 300),
    });
    return answer.body;
  }

  /**
   * Checks only that a reason came as text, under `error` or else `detail`. The status is handed
   * back unchecked, so the test has to compare it.
   */
  async refusal(method: string, path: string, body?: unknown): Promise<number> {
    const answer = await this.ask(method, path, body);
    expect(answer.body.error ?? answer.body.detail).toEqual(expect.any(String));
    return answer.status;
  }

  /** The same person on a second device. */
  async onAnotherDevice(platform: "web" | "android" = "web"): Promise<Guest> {
    const device = `${this.person.device}-second`;
    const tokens = this.at.service.signIn(this.id, { device_id: device, device_name: device, platform });
    // The new tokens are spread last, so they win over the values copied from the first device;
    // the profile id stays the same.
    const guest = new Guest(this.at, { ...this.person, device, ...tokens });
    await guest.connect();
    return guest;
  }

  async connect(): Promise<void> {
    this.#listener = await this.at.listen(this.person);
  }

  becomeAdmin(): void {
    this.at.service.setProfile(this.id, { is_admin: true });
  }

  becomeBot(fields: Partial<ProfileRecord>): void {
    this.at.service.setProfile(this.id, { is_bot: true, ...fields });
  }

  settings(changes: Partial<Settings>): void {
    this.at.service.settings(changes);
  }

  /** Breaks the connections, as a lost network does. */
  cut(): void {
    this.at.service.cutSockets(this.id);
  }

  sendFrame(frame: Record<string, unknown>): void {
    this.#listener?.socket.send(JSON.stringify(frame));
  }

  /**
   * The events since the last look, of these types or all. An answered ping proves that everything sent before
   * has arrived.
   */
  async events(...types: string[]): Promise<Data[]> {
    // The buffer is emptied before the filter runs: asking for `chat_removed` also discards a
    // `chat_changed` that came with it. Frames without `data`, which carry no event, are dropped.
    const events = (await this.frames()).flatMap(({ data }) => (data ? [data as Data] : []));
    return types.length === 0 ? events : events.filter(({ type }) => types.includes(type));
  }

  /** All frames since the last look, as they came. */
  async frames(): Promise<Array<Record<string, unknown>>> {
    const { frames } = this.#listener!;
    this.sendFrame({ type: "ping" });
    await vi.waitFor(() => expect(frames.some(({ type }) => type === "pong")).toBe(true), PATIENCE);
    // Empties the same array that the listener fills, and takes the pong out too. A pong left
    // behind would satisfy the next look at once, before its own ping was answered.
    return frames.splice(0);
  }

  async types(): Promise<string[]> {
    return (await this.events()).map(({ type }) => type);
  }

  /** Waits for one event of this type. */
  async event(type: string): Promise<Data> {
    // The event stays in the buffer, so a second wait for the same type is met by the old one
    // unless `events` or `frames` was called in between.
    const { frames } = this.#listener!;
    const find = () => frames.find(({ data }) => (data as Data | undefined)?.type === type);
    await vi.waitFor(() => expect(find()).toBeDefined(), PATIENCE);
    return find()?.data as Data;
  }

  chats = (): Promise<Chat[]> => this.call("GET", "/chats/");
  chat = async (id: string): Promise<Chat | undefined> => (await this.chats()).find((chat) => chat.id === id);
  openDirect = async (peer: Guest): Promise<string> =>
    (await this.call("POST", "/chats/", { participants: [peer.id] })).id;
  openGroup = async (...others: Guest[]): Promise<string> =>
    (
      await this.call("POST", "/chats/", {
        participants: others.map(({ id }) => id),
        is_group: true,
        name: "Дача",
      })
    ).id;
  write = (chat: string, content: string, extra: object = {}): Promise<Message> =>
    this.call("POST", "/messages/", { chat, content, ...extra });
  /**
   * `query` is glued on behind the chat id, so it has to begin with "&".
   */
  read = async (chat: string, query = ""): Promise<string[]> =>
    (await this.call("GET", `/messages/sync/?chat=${chat}${query}`)).messages.map(
      ({ content }: Message) => content,
    );
}

/** A service with these people, each connected and quiet. */
export async function meet<const Logins extends readonly string[]>(
  ...logins: Logins
): Promise<{ [K in keyof Logins]: Guest }> {
  const service = await startTestService();
  const guests = [];
  for (const login of logins) {
    const guest = new Guest(service, await service.join(login));
    await guest.connect();
    guests.push(guest);
  }
  // The cast holds because the loop pushes exactly one guest per login, in the order given.
  return guests as { [K in keyof Logins]: Guest };
}
