/*
 * Runs the language module against a stubbed page and checks the first choice, the lookups, the
 * plural forms and the events of a change. The module reads the storage and the system's language
 * while it loads, so a test calls `playPage` first and `start` second. Modules are reset before
 * each test, which gives each one its own language, dictionaries and listeners. Where exact texts
 * or a failing load matter, a mocked dictionary takes the place of the real one, and it has to be
 * registered before the load that needs it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";

/** A page with a storage, a language of its own and, where asked, a host around it. */
function playPage({ preferred = "ru-RU", stored }: { preferred?: string; stored?: string } = {}) {
  // Without `stored` the map starts empty, so a later `size` of 0 proves that nothing was written.
  const storage = new Map(stored ? [["velk:lang", stored]] : []);
  const root = { lang: "" };
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", { documentElement: root, getElementById: () => null });
  vi.stubGlobal("navigator", { language: preferred });
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => void storage.set(key, value),
  });
  const raised: string[] = [];
  // Listens before the module is imported, so an event raised during its start would be caught as
  // well.
  window.addEventListener("velk:lang", (event) => raised.push((event as CustomEvent<string>).detail));
  return { storage, root, raised };
}

/**
 * Imported on demand: a static import would pick the language before the stubs are in place.
 */
const start = () => import("./index");

beforeEach(() => vi.resetModules());
afterEach(() => {
  // Resetting modules doesn't remove a `doMock`, so the English dictionary is unmocked here, or
  // later tests would load the mocked texts.
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.doUnmock("./en/index");
});

describe("the first language", () => {
  // "pt-BR" is cut to "pt", which isn't supported, so Russian is taken. A stored "xx" is ignored
  // and the system's "en-US" decides.
  it.each([
    ["en-US", undefined, "en"],
    ["ko", undefined, "ko"],
    ["pt-BR", undefined, "ru"],
    ["", undefined, "ru"],
    ["en-US", "ko", "ko"],
    ["en-US", "xx", "en"],
  ])("with the system in %j and %j stored is %s", async (preferred, stored, expected) => {
    const { root } = playPage({ preferred, stored });
    const { currentLanguage } = await start();
    expect(currentLanguage()).toBe(expected);
    expect(root.lang).toBe(expected);
  });

  it("follows the system when the storage is closed", async () => {
    playPage({ preferred: "en-GB" });
    // Has to follow `playPage`, which would otherwise put its own storage back.
    vi.stubGlobal("localStorage", undefined);
    const { currentLanguage, setLanguage } = await start();
    expect(currentLanguage()).toBe("en");
    setLanguage("ru"); // no texts to load, which would tell a later test's page
    expect(currentLanguage()).toBe("ru");
  });
});

describe("texts", () => {
  it("come from the dictionary of the language, own entries only", async () => {
    playPage({ stored: "en" });
    const { loadDictionary, translate } = await start();
    expect(translate("Отмена")).toBe("Отмена");
    await loadDictionary("en");
    expect(translate("Отмена")).toBe("Cancel");
    expect(translate("отмена")).toBe("отмена");
    // A lookup in a plain object would find the inherited `constructor` here.
    expect(translate("constructor")).toBe("constructor");
  });

  it("fill every placeholder in one pass and leave the unknown ones", async () => {
    playPage();
    const { translate } = await start();
    // Each value is a trap: "{title}" would be filled again by a second pass, "$&" would insert
    // the match if it were used as a replacement pattern, and 0 would be lost in a check for
    // truthiness.
    const values = { name: "{title}", title: "$&", n: 0 };
    expect(translate("{name}, {name}: {title} {n} {who}", values)).toBe("{title}, {title}: $& 0 {who}");
    expect(translate("{toString}", {})).toBe("{toString}");
  });

  it("take the entry of their context where there is one", async () => {
    vi.doMock("./en/index", () => ({ default: new Map([["saved:Все", "Anyone"]]) }));
    playPage({ stored: "en" });
    const { loadDictionary, translateInContext } = await start();
    await loadDictionary("en");
    expect(translateInContext("saved", "Все")).toBe("Anyone");
    // There is neither a "wall:Все" nor a plain "Все" in the mock, so both lookups miss and the
    // source text comes back.
    expect(translateInContext("wall", "Все")).toBe("Все");
  });
});

describe("counted phrases", () => {
  const count = (plural: typeof import("./index").plural, n: number) =>
    plural(n, "{n} звук", "{n} звука", "{n} звуков");

  it("follow the Russian rule without an entry", async () => {
    playPage();
    const { plural } = await start();
    // Ordered by expected form: four for one, four for few, eight for many. 21 ends in 1 and takes
    // the first form, but 111 leaves 11 after `% 100` and takes the last, as do all from 11 to 19.
    const forms = [1, 21, 101, -1, 2, 4, 22, 104, 0, 5, 11, 12, 14, 19, 25, 111];
    expect(forms.map((n) => count(plural, n).replace(/.* /, ""))).toEqual([
      ...Array(4).fill("звук"),
      ...Array(4).fill("звука"),
      ...Array(8).fill("звуков"),
    ]);
    expect(count(plural, 21)).toBe("21 звук");
  });

  it("have two forms in English and one in Korean", async () => {
    vi.doMock("./en/index", () => ({
      default: new Map([["{n} звук|{n} звука|{n} звуков", "{n} sound|{n} sounds"]]),
    }));
    vi.doMock("./ko/index", () => ({ default: new Map([["{n} звук|{n} звука|{n} звуков", "소리 {n}개"]]) }));
    playPage({ stored: "en" });
    const { loadDictionary, plural, setLanguage } = await start();
    await Promise.all([loadDictionary("en"), loadDictionary("ko")]);
    // The form is chosen by the absolute number while the text keeps the sign, hence "-1 sound".
    // 21 is plural in English, though Russian uses its singular form.
    expect([1, -1, 0, 21].map((n) => count(plural, n))).toEqual([
      "1 sound",
      "-1 sound",
      "0 sounds",
      "21 sounds",
    ]);
    setLanguage("ko");
    expect([1, 2].map((n) => count(plural, n))).toEqual(["소리 1개", "소리 2개"]);
    // The shared `afterEach` unmocks English only.
    vi.doUnmock("./ko/index");
  });
});

describe("changing the language", () => {
  let isReachable: boolean;
  beforeEach(() => {
    isReachable = true;
    // once a test: of two mocks for one module either may win
    vi.doMock("./en/index", () => {
      // Makes the import itself fail, as it does when the connection is gone.
      if (!isReachable) throw new Error("offline");
      return { default: new Map([["Отмена", "Cancel"]]) };
    });
  });

  it("is stored, told at once and again when the texts are there", async () => {
    const { storage, root, raised } = playPage();
    const { loadDictionary, setLanguage, translate } = await start();
    setLanguage("en");
    // Checked before any `await`: the first event doesn't wait for the texts.
    expect([raised.length, storage.get("velk:lang"), root.lang]).toEqual([1, "en", "en"]);
    await loadDictionary("en");
    // `setLanguage` doesn't return its pending load, so the second event may come a little after
    // `loadDictionary` resolves.
    await vi.waitFor(() => expect(raised).toEqual(["en", "en"]));
    expect(translate("Отмена")).toBe("Cancel");
    setLanguage("ru");
    setLanguage("en");
    // Both languages are ready by now, so each switch adds one event and not two.
    expect(raised).toEqual(["en", "en", "ru", "en"]);
  });

  it("does nothing for the same or an unknown one", async () => {
    const { storage, raised } = playPage();
    const { setLanguage } = await start();
    setLanguage("ru");
    setLanguage("de" as "en");
    expect([raised, storage.size]).toEqual([[], 0]);
  });

  it("tells once more only for the choice that stands when the texts arrive", async () => {
    const { raised } = playPage();
    const { loadDictionary, setLanguage } = await start();
    setLanguage("en");
    setLanguage("ru");
    await loadDictionary("en");
    // Lets the continuation of `redrawWhenLoaded` run, so that an unwanted third event would show
    // up in the check.
    await Promise.resolve();
    expect(raised).toEqual(["en", "ru"]);
  });

  it("shows the source texts while the dictionary can't be had, and asks again later", async () => {
    isReachable = false;
    playPage({ stored: "en" });
    const { loadDictionary, translate } = await start();
    // A failed load resolves all the same, and it must not be remembered as final, or the second
    // call couldn't succeed.
    await loadDictionary("en");
    expect(translate("Отмена")).toBe("Отмена");
    isReachable = true;
    await loadDictionary("en");
    expect(translate("Отмена")).toBe("Cancel");
  });

  it("is told when texts come that the start had to do without", async () => {
    vi.useFakeTimers();
    isReachable = false;
    const { raised } = playPage({ stored: "en" });
    const { loadFirstTexts, translate } = await start();
    await loadFirstTexts();
    // Each failed try plans the next one 3000 ms later. No event is raised meanwhile, since there
    // is nothing new to draw.
    await vi.advanceTimersByTimeAsync(3000);
    expect(raised).toEqual([]);
    isReachable = true;
    await vi.advanceTimersByTimeAsync(3000);
    await vi.waitFor(() => expect(raised).toEqual(["en"]));
    expect(translate("Отмена")).toBe("Cancel");
  });

  it("follows the profile", async () => {
    playPage();
    const { adoptProfileLanguage, currentLanguage } = await start();
    adoptProfileLanguage({ language: "en-US" });
    expect(currentLanguage()).toBe("en");
    // None of these yields a supported code, so the language adopted from "en-US" stays.
    for (const profile of [null, {}, { language: "" }, { language: "fr" }]) adoptProfileLanguage(profile);
    expect(currentLanguage()).toBe("en");
  });

  it("reaches the shell and the phone, which is told again after a failure", async () => {
    const shell = vi.fn();
    const phone = vi.fn().mockRejectedValueOnce(new Error("busy")).mockResolvedValue(undefined);
    // Both hosts must exist before `start`, because loading the module already announces "ru".
    vi.stubGlobal("desktopBridge", { setLang: shell });
    vi.stubGlobal("CapacitorCustomPlatform", { name: "ios", plugins: { NativeLang: { setLang: phone } } });
    playPage();
    const { setLanguage } = await start();
    await Promise.resolve();
    setLanguage("en");
    expect(shell.mock.calls).toEqual([["ru"], ["en"]]);
    expect(phone.mock.calls).toEqual([[{ lang: "ru" }], [{ lang: "en" }]]);
  });
});
