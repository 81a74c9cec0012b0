interface EarlyRequest {
  reply: Promise<Response>;
  /** What a successful reply says, where the page reads it by itself. */
  record?: Promise<unknown>;
  authorization: string;
}

/** A reply that has been read, for any number of takers. */
class ReadReply extends Response {
  constructor(
    reply: Response,
    private readonly record: Promise<unknown>,
  ) {
    super(null, reply);
  }
  override json = () => this.record;
  override clone = () => this;
}

/** Later than this after the page's start its early replies are too old. */
const FRESH_MS = 10_000;

/** The reply to a read that the page's own script asked for before the client had loaded; each serves once. */
export function takeEarlyReply(url: string, options: RequestInit): Promise<Response> | undefined {
  const first = (globalThis as { velkFirst?: Record<string, EarlyRequest> }).velkFirst;
  const address = url.split("?")[0]!;
  const early = first?.[address];
  const isRead = (options.method ?? "GET") === "GET";
  if (!first || !early || !isRead || performance.now() > FRESH_MS) return undefined;
  delete first[address];
  // somebody else may have signed in since
  if (new Headers(options.headers).get("Authorization") !== early.authorization) return undefined;
  const { reply, record } = early;
  return record ? reply.then((given) => (given.ok ? new ReadReply(given, record) : given)) : reply;
}
