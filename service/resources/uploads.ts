/*
 * Takes files from clients, either whole in one request or cut into chunks, and answers with the
 * record of what was stored. Each form passes the size checks, then service.files saves the bytes
 * and adds a poster, and resultOf shapes the answer. Chunks wait on disk in a folder per user and
 * upload until the last one arrives and has them joined. The "uploads" record left by that answers
 * a repeated last chunk and later questions by id. Old records and abandoned folders are swept at
 * start and after each attempt to join.
 */
import { randomUUID } from "node:crypto";
import { createReadStream, mkdirSync, readdirSync, rmSync, statSync } from "node:fs";
import { rename, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Context } from "hono";
import type { UploadResult } from "@/server/api/records";
import { type Api, callerOf, type Env, Refusal, refuse, type Service } from "../context";
import type { StoredFile } from "../files";

/** What the client cuts files into; only the last piece is shorter. */
const CHUNK_BYTES = 4 * 1024 ** 2;
/** The last chunk or the question for its record may be repeated so long. */
const RECORD_LIFE_MS = 10 * 60_000;
/**
 * Counted from the folder's own modification time, which moves on whenever a chunk is added.
 */
const UNFINISHED_LIFE_MS = 24 * 60 * 60_000;
/** Field names and boundaries around a file. */
const FORM_ROOM_BYTES = 64 * 1024;

const refuseSize = (): never => refuse(413, "Файл больше, чем принимает сервер");

interface FinishedUpload {
  id: string;
  user: string;
  result: UploadResult;
  /** Until then (ms) the service "works" on the file. */
  readyAt: number;
  finishedAt: number;
}

/** The form of an upload; refuses what is too large before reading it. */
export async function formOf(c: Context<Env>, service: Service): Promise<FormData> {
  const length = Number(c.req.header("Content-Length") ?? 0);
  // The extra room lets a file of exactly the permitted size through, since the header counts the
  // whole form.
  if (length > service.settings.uploadLimit + FORM_ROOM_BYTES) refuseSize();
  return c.req.formData().catch(() => refuse(400, "Файл не дошёл"));
}

/**
 * A missing field gives null and a text field a string; both are refused. The limit is checked
 * here on the file itself, without the room for the form.
 */
export function fileOf(form: FormData, service: Service, field = "file"): File {
  const file = form.get(field);
  if (!(file instanceof File)) refuse(400, "Файл не дошёл");
  if (file.size > service.settings.uploadLimit) refuseSize();
  return file;
}

/** Some senders put a whole path there. */
function baseName(name: string): string {
  // The match is greedy and cuts up to the last slash of either kind: "C:\docs\a.txt" gives
  // "a.txt". Cutting a long name from the front keeps its extension, and a name ending in a slash
  // becomes "file".
  return name.replace(/^.*[/\\]/, "").slice(-200) || "file";
}

async function resultOf(service: Service, stored: StoredFile): Promise<UploadResult> {
  const file = await service.files.addPoster(stored);
  // Open files get a plain path, the others a key that a client must first have signed.
  const addressOf = (id: string) => (file.open ? `/media/${id}` : `s3://${id}`);
  return {
    file_url: addressOf(file.id),
    file_name: file.name,
    file_size: file.size,
    width: file.width,
    height: file.height,
    poster_url: file.poster ? addressOf(file.poster) : null,
    file_preview: file.preview,
    preview: file.preview,
  };
}

/** Files in one request, and large ones in chunks. */
export function uploads(api: Api, service: Service): void {
  api.post("/upload/", async (c) => {
    const { userId } = callerOf(c);
    const form = await formOf(c, service);
    const file = fileOf(form, service);
    const open = form.get("local") === "1";
    return c.json(
      await resultOf(
        service,
        await service.files.saveBlob({ owner: userId, name: baseName(file.name), open }, file),
      ),
    );
  });

  api.post("/voice/upload/", async (c) => {
    const { userId } = callerOf(c);
    const file = fileOf(await formOf(c, service), service);
    return c.json(
      await resultOf(
        service,
        await service.files.saveBlob({ owner: userId, name: baseName(file.name), open: true }, file),
      ),
    );
  });

  chunks(api, service);
}

/**
 * Two states work together here: finished records in the store, and joins under way in this
 * process's memory.
 */
function chunks(api: Api, service: Service): void {
  const finished = service.store.collection<FinishedUpload>("uploads");
  /** Last chunks being worked on. A repeated one waits for the same result: it would find the others gone. */
  const joining = new Map<string, Promise<FinishedUpload>>();
  const folder = join(service.store.folder, "chunks");
  // With the user in the path, equal upload ids of two people never meet, and one removal clears a
  // deleted account.
  const folderOf = (userId: string, uploadId: string) => join(folder, userId, uploadId);
  service.on("accountDeleted", (userId) => {
    finished.removeWhere(({ user }) => user === userId);
    rmSync(join(folder, userId), { recursive: true, force: true });
  });

  /** The id becomes part of a path: nothing but 32 hexadecimal digits may get there. */
  const checkedId = (value: unknown): string => {
    if (typeof value !== "string" || !/^[0-9a-f]{32}$/.test(value)) refuse(400, "Неизвестная загрузка");
    return value;
  };

  // The result is already stored while readyAt lies ahead; it is only held back.
  const answer = (c: Context<Env>, { result, readyAt }: FinishedUpload) =>
    c.json(readyAt > Date.now() ? { processing: true } : result);

  const assemble = async (userId: string, uploadId: string, total: number, form: FormData) => {
    const parts = folderOf(userId, uploadId);
    // Goes by number, not by directory order, where "10" would come before "2". Each chunk is
    // opened once the one before it is read through.
    const content = async function* () {
      for (let index = 0; index < total; index++) yield* createReadStream(join(parts, String(index)));
    };
    const name = baseName(String(form.get("file_name") ?? ""));
    const open = form.get("local") === "1";
    const file = await service.files.save({ owner: userId, name, open }, content());
    // Only after the save has succeeded: if it fails, the chunks are still there for another try.
    rmSync(parts, { recursive: true, force: true });
    const now = Date.now();
    return finished.put({
      id: `${userId}/${uploadId}`,
      user: userId,
      result: await resultOf(service, file),
      readyAt: form.get("compress") ? now + service.settings.processingMs : now,
      finishedAt: now,
    });
  };

  api.post("/upload/chunk/", async (c) => {
    const { userId } = callerOf(c);
    const form = await formOf(c, service);
    const uploadId = checkedId(form.get("upload_id"));
    const index = Number(form.get("index"));
    const total = Number(form.get("total"));
    const isLast = index === total - 1;
    // Number(null) is 0, so a form without a total fails here, as no index is below 0.
    if (!Number.isInteger(index) || !Number.isInteger(total) || index < 0 || index >= total) {
      refuse(400, "Неизвестная загрузка");
    }
    // All chunks but the last are full, so three of them already mean at least 8 MiB.
    if ((total - 1) * CHUNK_BYTES > service.settings.uploadLimit) refuseSize();
    const chunk = fileOf(form, service, "chunk");
    if (isLast ? chunk.size > CHUNK_BYTES : chunk.size !== CHUNK_BYTES) refuse(400, "Кусок файла повреждён");

    const parts = folderOf(userId, uploadId);
    const keep = async () => {
      // The setting drops one chunk of that number and clears itself, so the same chunk sent again
      // is kept.
      if (service.settings.loseChunk === index) {
        service.settings.loseChunk = null;
        return;
      }
      mkdirSync(parts, { recursive: true });
      // renamed when whole: a cut connection must not leave half a chunk that counts
      const path = join(parts, String(index));
      // The random ending keeps two sends of one chunk out of each other's draft, and a draft's
      // name never counts as a chunk number below.
      const draft = `${path}.${randomUUID()}`;
      await writeFile(draft, Buffer.from(await chunk.arrayBuffer()));
      await rename(draft, path);
    };
    if (!isLast) {
      await keep();
      return c.json({});
    }

    const finish = async () => {
      await keep();
      const here = new Set(listFolder(parts));
      const missing = Array.from({ length: total }, (_, i) => i).filter((i) => !here.has(String(i)));
      // With 0, 1 and 4 of five chunks here, the answer names 2 and 3. The last one is left out
      // because it has to be sent again anyway to start the joining.
      if (missing.length > 0) throw new Refusal(409, { missing: missing.filter((i) => i !== index) });
      return assemble(userId, uploadId, total, form);
    };
    const id = `${userId}/${uploadId}`;
    // Nothing awaits between this lookup and joining.set, so two repeats can't both start the
    // work.
    const known = finished.get(id);
    if (known) return answer(c, known);
    // The entry goes after a failure too, so that the next try starts afresh instead of getting
    // the old error.
    const work = joining.get(id) ?? finish().finally(() => joining.delete(id));
    joining.set(id, work);
    try {
      return answer(c, await work);
    } finally {
      forgetOld();
    }
  });

  api.get("/upload/chunk/:id/", (c) => {
    const known = finished.get(`${callerOf(c).userId}/${checkedId(c.req.param("id"))}`);
    if (!known) refuse(404, "Неизвестная загрузка");
    return known.readyAt > Date.now() ? c.json({}, 202) : c.json(known.result);
  });

  const forgetOld = () => {
    finished.removeWhere(({ finishedAt }) => finishedAt < Date.now() - RECORD_LIFE_MS);
    for (const user of listFolder(folder)) {
      for (const upload of listFolder(join(folder, user))) {
        const path = join(folder, user, upload);
        if (statSync(path).mtimeMs < Date.now() - UNFINISHED_LIFE_MS) rmSync(path, { recursive: true });
      }
    }
  };
  forgetOld();
}

/**
 * A folder that doesn't exist yet counts as empty; other errors go on to the caller.
 */
function listFolder(path: string): string[] {
  try {
    return readdirSync(path);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return [];
    throw error;
  }
}
