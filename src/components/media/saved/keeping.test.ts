/*
 * Tests KeptPictures against a stubbed fetch that hands out prepared responses in order. Each test
 * opens a gallery, which uses up the first response, then queues the replies for its own calls and
 * checks the store, the toasts and sometimes the number of requests.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import { forgetSharedReads } from "@/server/http";
import { KeptPictures } from "./keeping";

const image = { id: "1", file_url: "/media/1.png", vibes: 3, vibed: false };
let answers: Response[];
let asked: number;

beforeEach(() => {
  // Shared reads and toasts live outside the tests, so they are reset lest one test see another's.
  forgetSharedReads();
  toasts.set([]);
  asked = 0;
  answers = [Response.json({ count: 1, items: [image] })];
  vi.stubGlobal("fetch", async () => {
    asked++;
    return answers.shift();
  });
});

async function open(isOwn = false): Promise<KeptPictures> {
  const kept = new KeptPictures("anna", isOwn);
  await kept.load(new AbortController().signal);
  return kept;
}
const shown = (kept: KeptPictures) => kept.items.get()?.map(({ vibed, vibes }) => [vibed, vibes]);
const notes = () => toasts.get().map(({ text }) => text);

it.each([
  ["as the server counts", 200, { vibed: true, vibes: 7 }, [true, 7], []],
  ["in silence when it was raised before", 409, { error: "Уже", vibed: true, vibes: 4 }, [true, 4], []],
  ["not at all when that is refused", 400, { error: "Нельзя" }, [false, 3], ["Нельзя"]],
])("raises vibe %s", async (_, status, body, expected, said) => {
  const kept = await open();
  answers.push(Response.json(body, { status }));
  // Both calls start before any reply: the first marks the picture at once, so the second returns
  // without a request.
  const raising = [kept.raiseVibe("1"), kept.raiseVibe("1")];
  // Checked before awaiting: 3 vibes already show as 4.
  expect(shown(kept)).toEqual([[true, 4]]);
  await Promise.all(raising);
  // Two requests in all: one for the list, one for the vibe.
  expect([shown(kept), notes(), asked]).toEqual([[expected], said, 2]);
});

it("says that the list couldn't be had, and shows none", async () => {
  answers = [Response.json({}, { status: 500 })];
  const kept = await open();
  expect([kept.items.get(), notes()]).toEqual([[], ["Не удалось загрузить сохранёнки"]]);
});

it("removes a picture only with the server", async () => {
  const kept = await open(true);
  // A refusal keeps the picture; a 404 counts as removed, since it is gone anyway.
  answers.push(Response.json({}, { status: 400 }), new Response(null, { status: 404 }));
  expect([await kept.remove("1"), kept.items.get()?.length]).toEqual([null, 1]);
  expect([await kept.remove("1"), kept.items.get()?.length]).toEqual([0, 0]);
  expect(notes()).toEqual(["Не удалось удалить", "Удалено из сохранёнок"]);
});
