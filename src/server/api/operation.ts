import { translate } from "@/platform/i18n";
import { ApiError, apiBase, authFetch, authMultipartFetch, safePath, safeQuery, within } from "@/server/http";

/** A change without an answer for this long counts as failed. */
const CHANGE_LIMIT_MS = 20_000;

/** How one call is waited for. */
export interface CallOptions {
  /** Ends the waiting with the signal's reason. What was sent may still be carried out. */
  signal?: AbortSignal;
  /**
   * Fails after so long without the whole answer. Unless told otherwise a change has 20 s; reads wait as long as an
   * origin lives, and forms, which are uploads, as long as it takes.
   */
  limitMs?: number;
  /** The request outlives a page that closes: at most 64 KiB, and nobody hears the answer. */
  keepalive?: boolean;
  /** Isn't repeated on another origin, which might do it twice: the caller finds out what became of it first. */
  isOnce?: boolean;
}

/** A reply that is no success, as far as an error can tell of it. */
export interface Refusal {
  status: number;
  /** The raw text. */
  text: string;
  /** The text read as JSON; empty when it is something else. */
  // biome-ignore lint/suspicious/noExplicitAny: a refusal has no fixed form
  reply: Record<string, any>;
}

/** For `mayGive`: any field may be missing from a reply that wasn't JSON. */
type Maybe<T> = unknown extends T ? unknown : Partial<T>;

type FormPart = Blob | string | undefined;

/**
 * One row of the table of operations: what is asked, what comes of it, and what a refusal says. Without
 * another word a success gives nothing and a refusal fails with the server's own text.
 */
class Operation<Result = void> {
  query = "";
  body?: string | FormData;
  headers?: Record<string, string>;
  read: (response: Response) => Promise<Result> = async () => undefined as Result;
  isReadFirst = false;
  isIgnored = false;
  limitMs?: number;
  accepted = (_status: number): boolean => false;
  sayings: readonly string[] = ["error", "detail"];
  /** The error's text when the reply brings none; empty where the screen has words of its own. */
  fallback = "";
  fixed: Record<number, string> = {};
  describe?: (refusal: Refusal) => Partial<ApiError>;

  constructor(
    readonly method: string,
    readonly path: string | null,
  ) {}

  // --- what is asked

  ask(values: Parameters<typeof safeQuery>[0]): this {
    this.query = safeQuery(values);
    return this;
  }

  /** Keys without a value aren't written. */
  json(record: unknown): this {
    this.body = JSON.stringify(record);
    return this;
  }

  form(parts: Record<string, FormPart> | FormData): this {
    this.body = parts instanceof FormData ? parts : makeForm(parts);
    return this;
  }

  /** The time that every call of this row has, if it isn't told otherwise. */
  within(limitMs: number): this {
    this.limitMs = limitMs;
    return this;
  }

  // --- what a success gives

  /** The reply; one that isn't JSON fails. */
  gives<T = unknown>(): Operation<T> {
    return this.makes((reply) => reply as T);
  }

  /** The reply, or an empty record when it isn't JSON. */
  mayGive<T = unknown>(): Operation<Maybe<T>> {
    return this.reads(async (response) => (await response.json().catch(() => null)) ?? {});
  }

  /** One field of the reply. */
  picks<T = unknown>(field: string): Operation<T> {
    return this.makes((reply) => reply?.[field]);
  }

  /** A list in the reply, empty when it is missing. */
  lists<T = unknown>(field: string): Operation<T[]> {
    return this.makes((reply) => reply?.[field] ?? []);
  }

  // biome-ignore lint/suspicious/noExplicitAny: the caller knows what the server sends
  makes<T>(make: (reply: any) => T): Operation<T> {
    return this.reads(async (response) => make(await readJson(response)));
  }

  reads<T>(read: (response: Response) => Promise<T>): Operation<T> {
    const operation = this as unknown as Operation<T>;
    operation.read = read;
    return operation;
  }

  // --- what a refusal says

  /** Always this text, or the first of the named fields that the reply has. */
  or(text: string, ...sayings: string[]): this {
    this.fallback = text;
    this.sayings = sayings;
    return this;
  }

  errorOr(text: string): this {
    return this.or(text, "error");
  }

  /** This status says this, whatever the reply says. */
  on(status: number, text: string): this {
    this.fixed[status] = text;
    return this;
  }

  /** What the error carries beside its text. */
  tells(describe: (refusal: Refusal) => Partial<ApiError>): this {
    this.describe = describe;
    return this;
  }

  /** A reply that isn't JSON fails as such, whatever its status. */
  readFirst(): this {
    this.isReadFirst = true;
    return this;
  }

  /** Nobody waits for it: every failure is swallowed, also that of the network. */
  ignored(): this {
    this.isIgnored = true;
    return this;
  }

  /** This status, or any, counts as a success. */
  accepts(status?: number): this {
    this.accepted = (given) => status === undefined || given === status;
    return this;
  }
}

/** A proxy may answer with an HTML page: the JSON parser's own message would end in a toast. */
const readJson = (response: Response) =>
  response.json().catch((cause) => {
    throw new SyntaxError(translate("Не удалось прочитать ответ сервера"), { cause });
  });

/** Begins a row: POST`/chats/${id}/leave/`. */
const row =
  (method: string) =>
  (...path: Parameters<typeof safePath>) =>
    new Operation(method, safePath(...path));

export const GET = row("GET");
export const POST = row("POST");
export const PUT = row("PUT");
export const PATCH = row("PATCH");
export const DELETE = row("DELETE");

/** Only the values that aren't empty: a missing one, null, false, 0 and "" are left out. */
export const filled = (values: Record<string, string | number | boolean | object | null | undefined>) =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value)) as Record<string, string>;

/** A form without the parts that are missing. */
export function makeForm(parts: Record<string, FormPart>): FormData {
  const form = new FormData();
  for (const [name, part] of Object.entries(parts)) if (part !== undefined) form.append(name, part);
  return form;
}

function readRecord(text: string): Refusal["reply"] {
  try {
    const reply = JSON.parse(text);
    return typeof reply === "object" && reply !== null ? reply : {};
  } catch {
    return {};
  }
}

/** Some fields list what is wrong: the first says enough. */
const firstText = (saying: unknown): string => {
  const first = Array.isArray(saying) ? saying[0] : saying;
  return typeof first === "string" ? first : "";
};

/** The failure that a row makes of a refusal. */
export async function refusalOf(operation: Operation<unknown>, response: Response): Promise<ApiError> {
  const { status } = response;
  const text = await response.text().catch(() => "");
  const reply = readRecord(text);
  const said = operation.sayings.map((field) => firstText(reply[field])).find(Boolean);
  const message = operation.fixed[status] ?? said ?? operation.fallback;
  const error = new ApiError(translate(message, { status }));
  return Object.assign(error, { status }, operation.describe?.({ status, text, reply }));
}

async function exchange<Result>(operation: Operation<Result>, options: RequestInit): Promise<Result> {
  const { method, path, query, body, headers } = operation;
  const fetcher = body instanceof FormData ? authMultipartFetch : authFetch;
  const response =
    path === null
      ? new Response("{}", { status: 404 }) // an address that can't exist fails like one that doesn't
      : await fetcher(apiBase() + path + query, { method, body, headers, ...options });
  if (operation.isReadFirst) await readJson(response.clone());
  if (response.ok || operation.accepted(response.status)) return operation.read(response);
  throw await refusalOf(operation, response);
}

/** Sends what a row describes, and reads the reply as the row says. */
export function send<Result>(
  operation: Operation<Result>,
  { signal, limitMs = operation.limitMs, keepalive, isOnce }: CallOptions = {},
): Promise<Result> {
  const isChange = operation.method !== "GET" && !(operation.body instanceof FormData);
  return within({ signal, limitMs: limitMs ?? (isChange ? CHANGE_LIMIT_MS : undefined) }, (end) =>
    exchange(operation, { signal: end, keepalive, ...(isOnce && { isOnce }) }),
  );
}

interface Call<Input extends unknown[], Result> {
  (...input: Input): Promise<Result>;
  /** The same call, waited for in another way: api.pinChat.with({ signal })(id, true). */
  with(options: CallOptions): (...input: Input) => Promise<Result>;
}

type Calls<Table> = {
  [Name in keyof Table]: Table[Name] extends (...input: infer Input) => Operation<infer Result>
    ? Call<Input, Result>
    : never;
};

/** Turns rows into functions that send them. */
export function operations<Table extends Record<string, (...input: never[]) => Operation<unknown>>>(
  table: Table,
): Calls<Table> {
  const calls = Object.entries(table).map(([name, describe]) => {
    const waitingFor =
      (options?: CallOptions) =>
      async (...input: never[]) => {
        const operation = describe(...input);
        const sent = send(operation, options);
        return operation.isIgnored ? sent.catch(() => {}) : sent;
      };
    return [name, Object.assign(waitingFor(), { with: waitingFor })];
  });
  return Object.fromEntries(calls);
}
