/*
 * Checks the file names first, then whole saves in a phone app and in the desktop shell, judged by
 * the toasts left on the screen. Each save resets the modules, stubs the host's globals and only
 * then imports the code, so that it meets this host and an empty list of toasts. The toast module
 * is imported after the same reset, which makes it the instance that the save wrote to.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { describeFile, numberedFileName, safeFileName } from "./names";

// A run of forbidden characters gives a single "_". In the last row ".jpg" leaves 120 - 4 = 116
// units for the stem: 115 letters fit, but the leaf takes two units and is dropped whole rather
// than cut in half.
it.each([
  ["отчёт.pdf", "отчёт.pdf"],
  ["a/b:c.pdf", "a_b_c.pdf"],
  ['<<"?*|>>x\\', "_x_"],
  ["фото\u202Egpj.exe", "фотоgpj.exe"],
  ["", "file"],
  ["..", "file"],
  [`${"x".repeat(115)}🍂 autumn.jpg`, `${"x".repeat(115)}.jpg`],
])("stores %j as %j", (name, safe) => expect(safeFileName(name)).toBe(safe));

// Only the last dot counts, and only with one to eight characters after it: "longextension" has
// 13, so the number goes to the very end.
it.each([
  ["photo.jpg", "photo (2).jpg"],
  ["archive.tar.gz", "archive.tar (2).gz"],
  ["README", "README (2)"],
  ["notes.longextension", "notes.longextension (2)"],
])("numbers %s", (name, numbered) => expect(numberedFileName(name, 2)).toBe(numbered));

it("tells the log no query, and nothing of decrypted files", () => {
  expect(describeFile("https://host/media/a.jpg?signature=1", "a.jpg")).toBe("/media/a.jpg a.jpg");
  expect(describeFile("blob:https://host/0f-1", "secret.jpg")).not.toMatch(/secret|0f-1/);
});

describe("in a phone app", () => {
  // State of the fake phone, read at each plugin call. `stored` holds the paths of both
  // directories, so a temporary copy that isn't deleted would show up in it.
  const phone = { stored: new Set<string>(), shared: [] as string[], canDownload: true, shareError: "" };

  async function saveOn(name: "android" | "ios") {
    vi.resetModules();
    vi.stubGlobal("CapacitorCustomPlatform", {
      name,
      plugins: {
        Filesystem: {
          // Neither this refusal nor the failing mkdir below may stop a save.
          requestPermissions: async () => {
            throw new Error("refused");
          },
          mkdir: async () => {
            throw new Error("exists");
          },
          // Answers like the real plugin: a missing path is a rejection, which the search for a
          // name takes as free.
          stat: async ({ path }: { path: string }) => {
            if (!phone.stored.has(path)) throw new Error("no such file");
          },
          downloadFile: async ({ path, directory }: { path: string; directory: string }) => {
            // Only the documents are full; the download to the cache for the share sheet still
            // works.
            if (!phone.canDownload && directory === "DOCUMENTS") throw new Error("no room");
            phone.stored.add(path);
            return { path };
          },
          getUri: async ({ path }: { path: string }) => ({ uri: `file:///${path}` }),
          deleteFile: async ({ path }: { path: string }) => {
            phone.stored.delete(path);
          },
        },
        Share: {
          share: async ({ title }: { title: string }) => {
            // Noted before the failure, so `shared` counts the attempts to open the sheet.
            phone.shared.push(title);
            if (phone.shareError) throw new Error(phone.shareError);
          },
        },
      },
    });
    const { saveFileToDevice } = await import(".");
    await saveFileToDevice("https://host/a.pdf", "a.pdf");
    const { toasts: shown } = await import("@/platform/toast");
    return shown.get().map(({ kind, text }) => [kind, text]);
  }

  beforeEach(() => {
    Object.assign(phone, { stored: new Set(), shared: [], canDownload: true, shareError: "" });
  });

  it("keeps every copy in Android's documents", async () => {
    for (let copy = 0; copy < 3; copy += 1) await saveOn("android");
    expect([...phone.stored]).toEqual(["OVK/a.pdf", "OVK/a (2).pdf", "OVK/a (3).pdf"]);
    expect(phone.shared).toEqual([]);
  });

  it("offers the share sheet when the documents don't take it, or every name is taken", async () => {
    phone.canDownload = false;
    expect(await saveOn("android")).toEqual([]);
    phone.canDownload = true;
    // "a.pdf" and the numbers 2 to 99 make 99 taken names, exactly as many as the search tries.
    phone.stored = new Set(["OVK/a.pdf", ...Array.from({ length: 98 }, (_, at) => `OVK/a (${at + 2}).pdf`)]);
    expect(await saveOn("android")).toEqual([]);
    // Still 99: the copy made for the sheet was deleted afterwards.
    expect([phone.shared, phone.stored.size]).toEqual([["a.pdf", "a.pdf"], 99]);
  });

  // A closed sheet and one that is already open are no errors to the user, in whatever case the
  // words are written. The temporary copy is gone after all three answers.
  it.each([
    ["Share canceled", []],
    ["Can't share while sharing is IN PROGRESS", []],
    ["No app found", [["error", "Не удалось скачать файл"]]],
  ])("takes the sheet's answer %j for what it is", async (shareError, expected) => {
    phone.shareError = shareError;
    expect(await saveOn("ios")).toEqual(expected);
    expect(phone.stored.size).toBe(0);
  });
});

describe("in the desktop shell", () => {
  // A null row makes the bridge throw, which gives the message without a reason; a failure that
  // names none gets "неизвестная ошибка".
  it.each([
    [{ success: true }, [["success", "Файл сохранён"]]],
    [{ success: false, canceled: true }, []],
    [{ success: false, error: "диск полон" }, [["error", "Не удалось сохранить: диск полон"]]],
    [{ success: false }, [["error", "Не удалось сохранить: неизвестная ошибка"]]],
    [null, [["error", "Не удалось сохранить файл"]]],
  ])("says how %j went", async (result, expected) => {
    vi.resetModules();
    vi.stubGlobal("CapacitorCustomPlatform", undefined);
    vi.stubGlobal("desktopBridge", {
      saveFile: async () => {
        if (!result) throw new Error("no answer");
        return result;
      },
    });
    const { saveFileToDevice } = await import(".");
    const { toasts: shown } = await import("@/platform/toast");
    await saveFileToDevice("https://host/a.pdf", "a.pdf");
    expect(shown.get().map(({ kind, text }) => [kind, text])).toEqual(expected);
    vi.unstubAllGlobals();
  });
});
