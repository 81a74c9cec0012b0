/*
 * Plays the phone's side of sharing: a fake plugin supplies the inbox and a stubbed fetch supplies
 * the files, while log, toasts and events are the real ones. The tests change the inbox object in
 * place, because the plugin's `take` returns that same object every time.
 */
import { beforeEach, expect, it, vi } from "vitest";

/**
 * Hoisted above the imports, so that the platform's modules already find an Android phone when
 * they load.
 */
const inbox = vi.hoisted(() => {
  const content = { items: [] as object[], text: "" };
  const ShareInbox = { take: async () => content, clear: async () => {} };
  Object.assign(globalThis, { CapacitorCustomPlatform: { name: "android", plugins: { ShareInbox } } });
  return content;
});

import { raise } from "@/platform/events";
import { formatAppLog } from "@/platform/log";
import { toasts } from "@/platform/toast";
import { installAndroidImagePaste, readShareInbox } from ".";

beforeEach(() => {
  toasts.set([]);
  vi.stubGlobal("fetch", async (url: string) => {
    // A path ending in "gone" stands for a file that can't be read.
    if (url.endsWith("gone")) throw new TypeError("Failed to fetch");
    return new Response(new Uint8Array(2048), { headers: { "Content-Type": "image/webp" } });
  });
});

it("takes what can be read of the shared files", async () => {
  inbox.items = [
    { path: "/one", name: "one.webp", type: "", scaledFrom: "8000×6000" },
    { path: "/gone", name: "two.mp4", type: "video/mp4" },
  ];
  const payload = await readShareInbox();
  // The empty type falls back to the response's image/webp; the log has only the given type and so
  // writes "?".
  expect(payload?.files.map(({ name, type }) => [name, type])).toEqual([["one.webp", "image/webp"]]);
  expect(formatAppLog()).toContain("share take ? 2KB (ужато из 8000×6000)");
  expect(formatAppLog()).toContain("share take: не прочитался video/mp4");
  expect(localStorage.getItem("velk:busy")).toBeNull();
  // With no readable file and no text nothing is left to share.
  inbox.items = [{ path: "/gone", name: "two.mp4", type: "video/mp4" }];
  expect(await readShareInbox()).toBeNull();
});

it("hands the keyboard's picture to the field that takes it, and says so when none does", async () => {
  installAndroidImagePaste();
  const field = document.body.appendChild(document.createElement("textarea"));
  const pasted: File[] = [];
  const paste = (path: string) => raise("velk:native-paste", { path, mime: "image/gif", name: "" });
  const shown = () => toasts.get().map(({ text }) => text);

  // Nothing has the focus yet, so the picture is refused before its file is read.
  paste("/picture");
  await vi.waitFor(() => expect(shown()).toEqual(["Сюда картинку не вставить"]));
  field.focus();
  paste("/picture");
  // The textarea is editable but doesn't cancel the event, which brings the second refusal.
  await vi.waitFor(() => expect(shown()).toHaveLength(2));
  paste("/gone");
  await vi.waitFor(() => expect(shown()[2]).toBe("Не удалось вставить картинку"));

  field.addEventListener("paste", (event) => {
    pasted.push(...event.clipboardData!.files);
    event.preventDefault();
  });
  paste("/picture");
  await vi.waitFor(() => expect(pasted).toHaveLength(1));
  // The empty name becomes "image", and the keyboard's type wins over the response's image/webp.
  expect(pasted[0]).toMatchObject({ name: "image", type: "image/gif" });
  // Cancelling the event prevents a fourth toast.
  expect(shown()).toHaveLength(3);
});
