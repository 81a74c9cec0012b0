import { createHmac, randomUUID, timingSafeEqual } from "node:crypto";
import {
  closeSync,
  createReadStream,
  createWriteStream,
  mkdirSync,
  openSync,
  readSync,
  rmSync,
  statSync,
} from "node:fs";
import { join } from "node:path";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import type { Context } from "hono";
import { type Env, Refusal } from "./context";
import { gradientPng, mediaTypeOf, pictureSizeOf, previewOf } from "./pictures";
import type { Collection, Store } from "./store";
import { videoSizeOf } from "./videos";

const HOUR_MS = 3_600_000;
/** Headers of photographs can carry a whole colour profile and a thumbnail before the size. */
const HEAD_BYTES = 1024 * 1024;
const POSTER_PX = 480;

export interface StoredFile {
  /** The last part of its address and its storage key: a random name with the extension it came with. */
  id: string;
  owner: string;
  name: string;
  type: string;
  size: number;
  width: number | null;
  height: number | null;
  /** A picture of a few bytes, as an address of its own. */
  preview: string | null;
  /** Id of a video's still picture. */
  poster?: string;
  /** Whoever knows the path may read it; others need a signed address. */
  open: boolean;
}

interface NewFile {
  owner: string;
  name: string;
  open: boolean;
  /** Only for files that belong together by name. */
  id?: string;
  /** A preview of the picture itself; without it a blurred stand-in is made up. */
  preview?: string;
}

/** Uploaded files: their bytes lie in `files/`, what is known of them in a collection. */
export class Files {
  readonly #files: Collection<StoredFile>;
  readonly #folder: string;
  #round = 0;
  /** Records come without signed addresses: clients ask for each one. */
  omitsSigned = false;

  constructor(
    store: Store,
    private readonly secret: () => string,
    private readonly origin: () => string,
    private readonly checks: ReadonlyArray<(userId: string, key: string) => boolean>,
  ) {
    this.#files = store.collection("files");
    this.#folder = join(store.folder, "files");
  }

  async save(file: NewFile, content: AsyncIterable<Uint8Array> | Iterable<Uint8Array>): Promise<StoredFile> {
    const id = file.id ?? `${randomUUID()}${extensionOf(file.name)}`;
    mkdirSync(this.#folder, { recursive: true });
    const path = this.#path(id);
    await pipeline(Readable.from(content, { objectMode: false }), createWriteStream(path));
    const head = readPiece(path, 0, HEAD_BYTES);
    const type = mediaTypeOf(head);
    const bytes = statSync(path).size;
    const size = type.startsWith("video/")
      ? videoSizeOf((from, length) => readPiece(path, from, length), bytes, type)
      : pictureSizeOf(head);
    return this.#files.put({
      id,
      owner: file.owner,
      name: file.name,
      type,
      size: bytes,
      width: size?.width ?? null,
      height: size?.height ?? null,
      preview: file.preview ?? (size && previewOf(head, size)),
      open: file.open,
    });
  }

  saveBlob(file: NewFile, blob: Blob): Promise<StoredFile> {
    return this.save(file, Readable.fromWeb(blob.stream() as import("node:stream/web").ReadableStream));
  }

  /** Gives a video its still picture: drawn, since nothing here decodes one. Any other file has none. */
  async addPoster(file: StoredFile): Promise<StoredFile> {
    if (!file.type.startsWith("video/") || file.poster) return file;
    const { width, height } = { width: file.width ?? 16, height: file.height ?? 9 };
    const scale = POSTER_PX / Math.max(width, height);
    const still = gradientPng(
      Math.max(1, Math.round(width * scale)),
      Math.max(1, Math.round(height * scale)),
      Buffer.from(file.id),
    );
    const poster = await this.save({ owner: file.owner, name: "poster.png", open: file.open }, [still]);
    return this.#files.put({ ...file, poster: poster.id });
  }

  get(id: string): StoredFile | undefined {
    return this.#files.get(id);
  }

  /** Where the bytes of an address or storage key lie, if it is one of ours. */
  pathOf(address: string): string | undefined {
    const file = this.#files.get(keyOf(address) ?? "");
    return file && this.#path(file.id);
  }

  /** Removes the file that an address or storage key names, if it is one of ours. */
  remove(address: string): void {
    const id = keyOf(address);
    const poster = id ? this.#files.get(id)?.poster : undefined;
    if (id && this.#files.remove(id)) rmSync(this.#path(id), { force: true });
    if (poster) this.remove(poster);
  }

  removeOf(owner: string): void {
    for (const { id } of this.#files.filter((file) => file.owner === owner)) this.remove(id);
  }

  /** An address that opens this key for everybody who has it, until `expires`. */
  sign(key: string, expires: number): string {
    const query = `expires=${expires}&signature=${this.#seal(key, expires)}`;
    return `${this.origin()}/media/${encodeURIComponent(key)}?${query}`;
  }

  /** For records: the same text for an hour, so that lists and pictures stay cached; good for over 20 hours. */
  signForRecords(key: string): string {
    return this.sign(keyOf(key) ?? key, (Math.floor(Date.now() / HOUR_MS) + 22) * HOUR_MS);
  }

  /** Whether a record that this user sees names the key; the uploader always may. */
  maySee(userId: string, key: string): boolean {
    const file = this.#files.get(key);
    return file !== undefined && (file.owner === userId || this.checks.some((check) => check(userId, key)));
  }

  /** Answers `/media/<id>`: open files, and others with a valid signature. */
  serve(c: Context<Env>): Response {
    const file = this.#files.get(c.req.param("id") ?? "");
    if (!file) throw new Refusal(404, { error: "Файл не найден" });
    if (!file.open && !this.#isSigned(file.id, c.req.query("expires"), c.req.query("signature"))) {
      throw new Refusal(403, { error: "Ссылка на файл устарела" });
    }
    const headers: Record<string, string> = {
      "Content-Type": file.type,
      "X-Content-Type-Options": "nosniff",
      "Cache-Control": "public, max-age=31536000, immutable",
    };
    // a drawing with a script in it must stay a drawing, also when opened by itself
    if (file.type === "image/svg+xml") headers["Content-Security-Policy"] = "sandbox";
    return answerFile(c, this.#path(file.id), file.size, headers);
  }

  #isSigned(key: string, expires = "", signature = ""): boolean {
    const given = Buffer.from(signature);
    const expected = Buffer.from(this.#seal(key, Number(expires)));
    return (
      Number(expires) > Date.now() && given.length === expected.length && timingSafeEqual(given, expected)
    );
  }

  #seal(key: string, expires: number): string {
    const round = this.#round > 0 ? `\n${this.#round}` : "";
    return createHmac("sha256", this.secret()).update(`${key}\n${expires}${round}`).digest("base64url");
  }

  /** Lets every address that was signed so far run out at once. */
  expireSigned(): void {
    this.#round++;
  }

  #path(id: string): string {
    return join(this.#folder, id);
  }
}

/** "s3://<id>", "/media/<id>" or a signed address give the id; anything else nothing. */
export function keyOf(address: string): string | null {
  return (
    /^(?:(?:s3:\/\/)?(?:messages\/)?|(?:https?:\/\/[^/]+)?\/media\/(?:emoji\/|stickers\/graffiti\/)?)([\w-]+(?:\.\w+)*)(?:\?.*)?$/.exec(
      address,
    )?.[1] ?? null
  );
}

/** Readers tell sound from video by it, so it stays; everything else of the name does not reach the disk. */
function extensionOf(name: string): string {
  return (/\.[a-z0-9]{1,8}$/i.exec(name)?.[0] ?? "").toLowerCase();
}

function readPiece(path: string, from: number, length: number): Buffer {
  const file = openSync(path, "r");
  try {
    const piece = Buffer.alloc(length);
    return piece.subarray(0, readSync(file, piece, 0, length, from));
  } finally {
    closeSync(file);
  }
}

/** Answers a file, or the piece of it that was asked for. */
export function answerFile(
  c: Context<Env>,
  path: string,
  size: number,
  given: Record<string, string>,
): Response {
  const headers: Record<string, string> = { ...given, "Accept-Ranges": "bytes" };
  const range = rangeOf(c.req.header("Range"), size);
  if (range === "unsatisfiable") {
    return new Response(null, { status: 416, headers: { ...headers, "Content-Range": `bytes */${size}` } });
  }
  const { from, to } = range ?? { from: 0, to: size - 1 };
  headers["Content-Length"] = String(to - from + 1);
  if (range) headers["Content-Range"] = `bytes ${from}-${to}/${size}`;
  const body =
    c.req.method === "HEAD" || size === 0
      ? null
      : (Readable.toWeb(createReadStream(path, { start: from, end: to })) as unknown as ReadableStream);
  return new Response(body, { status: range ? 206 : 200, headers });
}

function rangeOf(
  header: string | undefined,
  size: number,
): { from: number; to: number } | "unsatisfiable" | null {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header ?? "") ?? [];
  if (first === undefined || last === undefined || (first === "" && last === "")) return null;
  const from = first === "" ? Math.max(0, size - Number(last)) : Number(first);
  const to = first === "" || last === "" ? size - 1 : Math.min(Number(last), size - 1);
  return from > to || from >= size ? "unsatisfiable" : { from, to };
}
