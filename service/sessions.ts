import { createHmac, randomBytes, randomUUID, timingSafeEqual } from "node:crypto";
import type { DeviceInfo, DeviceSession, TokenPair } from "@/server/api/records";
import type { Caller, Settings } from "./context";
import type { Collection, Store } from "./store";

/**
 * After a session's tokens were replaced, requests that are under way with the old ones still succeed for this long.
 */
const OLD_NUMBER_GRACE_MS = 60_000;
/** The device list shows minutes at most; writing on every request would keep the disk busy. */
const LAST_SEEN_STEP_MS = 60_000;

export const SESSION_ENDED = { detail: "Сеанс завершён" };
const TOKEN_REFUSED = { detail: "Токен недействителен или устарел" };

/** One per user and device. Raising its number ends the validity of all tokens handed out before. */
export interface Session {
  id: string;
  user: string;
  /** Empty for a sign-in that named no device: the list doesn't show it. */
  device: string;
  name: string;
  platform: string;
  app_version: string;
  last_seen: string;
  number: number;
  ended: boolean;
  /** The number before, and until when (ms) it still counts. */
  before?: { number: number; until: number };
  push_token?: string;
}

type TokenKind = "access" | "refresh";
interface TokenPayload {
  kind: TokenKind;
  /** Seconds since the epoch; a refresh token has none: it ends only with its session. */
  exp?: number;
  user_id: string;
  device_id: string;
  session: string;
  number: number;
  /** Keeps two tokens of the same second apart. */
  jti: string;
}

export type TokenVerdict = { session: Session } | { detail: string };

function encode(part: unknown): string {
  return Buffer.from(JSON.stringify(part)).toString("base64url");
}

export class Sessions {
  readonly #sessions: Collection<Session>;
  readonly #secrets: Collection<{ id: string; value: string }>;

  constructor(
    store: Store,
    private readonly settings: Settings,
    private readonly now: () => string,
  ) {
    this.#sessions = store.collection("sessions");
    this.#secrets = store.collection("secrets");
  }

  /** A key of this installation, made on first use. */
  secret(name: string): string {
    return (
      this.#secrets.get(name) ?? this.#secrets.put({ id: name, value: randomBytes(32).toString("hex") })
    ).value;
  }

  /** Opens a session, or goes on with the one that this device has: a second tab isn't thrown out. */
  open(user: string, device: Partial<DeviceInfo> = {}): TokenPair {
    const deviceId = device.device_id ?? "";
    const id = `${user}/${deviceId || `~${randomUUID()}`}`;
    const known = this.#sessions.get(id);
    const session = this.#sessions.put({
      id,
      user,
      device: deviceId,
      name: device.device_name ?? "",
      platform: device.platform ?? "",
      app_version: device.app_version ?? "",
      last_seen: this.now(),
      number: known?.number ?? 1,
      ended: false,
    });
    return this.#tokens(session);
  }

  /** Whose token this is, or why it doesn't count. */
  check(token: string, kind: TokenKind): TokenVerdict {
    const payload = this.#read(token);
    if (payload?.kind !== kind) return TOKEN_REFUSED;
    const session = this.#sessions.get(payload.session);
    if (!session || session.user !== payload.user_id) return TOKEN_REFUSED;
    const { before } = session;
    const isCurrent =
      payload.number === session.number ||
      (before !== undefined && payload.number === before.number && Date.now() < before.until);
    if (session.ended || !isCurrent) return SESSION_ENDED;
    if (payload.exp !== undefined && payload.exp * 1000 <= Date.now()) return TOKEN_REFUSED;
    return { session };
  }

  /** A new access token of a session. */
  renew(session: Session): string {
    return this.#sign(session, "access");
  }

  seen(session: Session): void {
    if (Date.now() - Date.parse(session.last_seen) < LAST_SEEN_STEP_MS) return;
    this.#sessions.patch(session.id, { last_seen: this.now() });
  }

  ofDevice(user: string, device: string): Session | undefined {
    const session = device ? this.#sessions.get(`${user}/${device}`) : undefined;
    return session?.ended ? undefined : session;
  }

  get(id: string): Session | undefined {
    return this.#sessions.get(id);
  }

  /** The sessions that still run. */
  ofUser(user: string): Session[] {
    return this.#sessions.filter((session) => session.user === user && !session.ended);
  }

  list(caller: Caller): DeviceSession[] {
    return this.ofUser(caller.userId)
      .filter((session) => session.device !== "")
      .map(({ id, device, name, platform, app_version, last_seen }) => ({
        device_id: device,
        name,
        platform,
        app_version,
        last_seen,
        current: id === caller.sessionId,
      }))
      .sort((a, b) => Number(b.current) - Number(a.current) || b.last_seen.localeCompare(a.last_seen));
  }

  /** Ends it for good: its tokens are "revoked" from now on, its push token is gone. */
  end(session: Session): void {
    const { push_token: _, before: __, ...rest } = session;
    this.#sessions.put({ ...rest, number: session.number + 1, ended: true });
  }

  /** New tokens for a session whose old ones die within a minute. */
  replaceTokens(session: Session): TokenPair {
    const next = this.#sessions.put({
      ...session,
      number: session.number + 1,
      before: { number: session.number, until: Date.now() + OLD_NUMBER_GRACE_MS },
    });
    return this.#tokens(next);
  }

  setPushToken(session: Session, token: string): void {
    this.#sessions.patch(session.id, { push_token: token });
  }

  removeUser(user: string): void {
    this.#sessions.removeWhere((session) => session.user === user);
  }

  #tokens(session: Session): TokenPair {
    return { access: this.#sign(session, "access"), refresh: this.#sign(session, "refresh") };
  }

  #sign(session: Session, kind: TokenKind): string {
    const payload: TokenPayload = {
      kind,
      ...(kind === "access" && { exp: Math.floor(Date.now() / 1000) + this.settings.accessTokenSeconds }),
      user_id: session.user,
      device_id: session.device,
      session: session.id,
      number: session.number,
      jti: randomBytes(6).toString("hex"),
    };
    const content = `${encode({ alg: "HS256", typ: "JWT" })}.${encode(payload)}`;
    return `${content}.${this.#seal(content)}`;
  }

  #seal(content: string): string {
    return createHmac("sha256", this.secret("tokens")).update(content).digest("base64url");
  }

  #read(token: string): TokenPayload | null {
    const [head, body, seal, ...rest] = token.split(".");
    if (!head || !body || !seal || rest.length > 0) return null;
    const expected = Buffer.from(this.#seal(`${head}.${body}`));
    const given = Buffer.from(seal);
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null;
    return JSON.parse(Buffer.from(body, "base64url").toString()) as TokenPayload;
  }
}
