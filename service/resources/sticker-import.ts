import { randomUUID } from "node:crypto";
import type { StickerImportProgress } from "@/server/api/records";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { drawSet } from "../sample/stickers";
import { fileAddress, packsOf, stickersOf } from "../stickers";

/** Time for each sticker, as a share of `processingMs`. */
const STEP_SHARE = 0.25;
/** t.me/addstickers/Name, t.me/addemoji/Name, tg://addstickers?set=Name */
const SET_LINK = /(?:add(?:stickers|emoji)\/|[?&]set=)([\w-]+)/i;

interface Job extends Required<StickerImportProgress> {
  user: string;
}

/**
 * Plays the import of another messenger's set: nothing is fetched, a set of our own fills the pack step by step.
 * "emoji" in the link asks for custom emoji, "broken" for a set of which some files can't be had.
 */
export function stickerImport(api: Api, service: Service): void {
  const jobs = new Map<string, Job>();
  const timers = new Set<NodeJS.Timeout>();
  const stop = () => {
    for (const timer of timers) clearInterval(timer);
    timers.clear();
    jobs.clear();
  };
  service.on("closing", stop);
  service.on("reset", stop);

  api.post("/sticker-packs/import-telegram/", async (c) => {
    const { userId } = callerOf(c);
    const url = textOf(await bodyOf(c), "url");
    const name = SET_LINK.exec(url)?.[1] ?? refuse(400, "Это не ссылка на набор стикеров");
    const kind = /emoji/i.test(url) ? "emoji" : "sticker";
    const pack = packsOf(service).put({ id: randomUUID(), name, kind, author: userId, is_public: true });
    const files = drawSet(kind);
    const job: Job = {
      user: userId,
      done: 0,
      total: files.length,
      finished: false,
      failed: /broken/i.test(url) ? 3 : 0,
    };
    jobs.set(pack.id, job);

    const timer = setInterval(async () => {
      const order = job.done;
      const next = files[order];
      // deleted while it was being filled
      if (!next || !packsOf(service).get(pack.id)) {
        job.finished = true;
        clearInterval(timer);
        timers.delete(timer);
        return;
      }
      job.done += 1;
      if (order < job.failed) return;
      const file = await service.files.save({ owner: userId, name: `${order}.tgs`, open: true }, [next.file]);
      stickersOf(service).put({
        id: randomUUID(),
        pack: pack.id,
        file_url: fileAddress(kind, file.id),
        file_name: file.name,
        emoji: next.emoji,
        keyword: "",
        order,
      });
    }, service.settings.processingMs * STEP_SHARE);
    timer.unref();
    timers.add(timer);
    return c.json({ pack_id: pack.id, name, kind, done: 0, total: 0 }, 201);
  });

  api.get("/sticker-packs/import-telegram/:id/", (c) => {
    const job = jobs.get(c.req.param("id"));
    if (!job || job.user !== callerOf(c).userId) refuse(404, "Импорт не найден");
    const { user: _user, ...progress } = job;
    return c.json(progress satisfies StickerImportProgress);
  });
}
