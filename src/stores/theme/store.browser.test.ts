/*
 * Drives the theme store against the page's document, localStorage and a fake server. Each call of
 * `start` stands for a page load or another tab: it builds a new store and server, but finds
 * whatever storage holds by then. The tests choose, follow or try on themes, let pending promises
 * finish with `settle`, and compare the active id with the ids the server was told. Before each
 * test only the storage is emptied here; the root element and the cached profile keep what the
 * last test left.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Theme } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import { OFFERED_THEMES } from "./catalog";
import { normalizeTheme } from "./normalize";
import { createThemeStore, shownTheme } from "./store";

const [mint, mintDark] = OFFERED_THEMES as [Theme, Theme];
const own = normalizeTheme({ id: "77", name: "Осень", base: "dark", colors: { background: "#201510" } });
const root = document.documentElement;

/** The server's side: what it was told, and themes that answer when the test lets them. */
function fakeServer() {
  const told: string[] = [];
  const answers = new Map<string, (theme: Theme) => void>();
  return {
    told,
    isOffline: false,
    // Works only after `getTheme` was called with this theme's id; before that there is no
    // resolver to call.
    answer: (theme: Theme) => answers.get(theme.id)!(theme),
    async setActiveTheme(id: string) {
      // Read at each call, so that a test can cut the network and restore it midway.
      if (this.isOffline) throw new TypeError("Failed to fetch");
      told.push(id);
    },
    getTheme: (id: string) => new Promise<Theme>((resolve) => answers.set(id, resolve)),
  };
}

function start(stored: Record<string, unknown> = {}) {
  for (const [key, value] of Object.entries(stored)) {
    // Strings go in as they are, so that plain ids and broken JSON can be stored too.
    localStorage.setItem(key, typeof value === "string" ? value : JSON.stringify(value));
  }
  const server = fakeServer();
  const store = createThemeStore(server);
  store.init();
  // The store's functions are closures that don't use `this`, so they still work when spread here
  // and destructured in the tests.
  return { ...store, server, active: () => store.state.get().active.id };
}

/** Everything that was started with answered promises is done. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => localStorage.clear());

describe("start", () => {
  it("shows the default theme and writes nothing when nothing is stored", () => {
    expect(start().active()).toBe("mint");
    // `init` writes a record only when an id was stored, so a first visit leaves no trace.
    expect(localStorage.length).toBe(0);
    expect(root.dataset).toMatchObject({ theme: "mint", base: "light", shape: "soft" });
    expect(root.style.getPropertyValue("--background")).toBe("94.3 33.3% 95.9%");
    expect(root.style.colorScheme).toBe("light");
  });

  it("shows a theme of the user's own before any network", () => {
    expect(start({ "velk-theme": "77", "velk-theme-def": own, "velk-themes": [own] }).active()).toBe("77");
    expect(root.dataset).toMatchObject({ theme: "custom", base: "dark" });
  });

  // In order: an id without a record, a record that doesn't parse, and a retired theme with a
  // successor. Each time both the id and the record are rewritten, so that they agree again.
  it.each([
    [{ "velk-theme": "77" }, "mint"],
    [{ "velk-theme": "77", "velk-theme-def": "{broken" }, "mint"],
    [{ "velk-theme": "glass-dark" }, "mint-dark"],
  ])("replaces what it can't show: %j", (stored, expected) => {
    expect(start(stored).active()).toBe(expected);
    expect(localStorage.getItem("velk-theme")).toBe(expected);
    expect(JSON.parse(localStorage.getItem("velk-theme-def")!).id).toBe(expected);
  });

  it("keeps the record of the chosen theme, whatever another tab does to its own", () => {
    const stored = () => JSON.parse(localStorage.getItem("velk-theme-def")!).id;
    const { setCustom } = start({ "velk-theme": "77", "velk-theme-def": own });
    start().select(mintDark, false);
    // This tab still has 77 active, but the stored id is mint-dark by now. Writing the edited
    // record here would put 77's colours beside another theme's id.
    setCustom([{ ...own, name: "Зима" }]);
    expect(stored()).toBe("mint-dark");
    start({ "velk-theme-def": own }); // as earlier versions may have left it
    // The id decides, not the record: `init` finds mint-dark stored beside the record of 77 and
    // writes the record anew.
    expect(stored()).toBe("mint-dark");
  });

  it("corrects the server where it still names a retired theme", async () => {
    const { follow, server, active } = start({ "velk-theme": "light" });
    await follow("light");
    await settle();
    // The profile may go on naming the old id for a while. The correction is still sent once only,
    // since the first `follow` cleared the flag and the successor is already active.
    await follow("light");
    await settle();
    expect([active(), server.told]).toEqual(["mint", ["mint"]]);
  });
});

describe("a choice", () => {
  it("is stored and told, unless this device keeps to itself", async () => {
    const { select, setSynced, follow, server, active } = start();
    select(mintDark);
    await settle();
    expect(localStorage.getItem("velk-theme")).toBe("mint-dark");
    setSynced(false);
    select(mint);
    // With sharing off the profile's theme is ignored, and the choice of mint stays unsent until
    // sharing is turned on again, which sends whatever is active then.
    await follow("mint-dark");
    expect([active(), server.told]).toEqual(["mint", ["mint-dark"]]);
    setSynced(true);
    await settle();
    expect(server.told).toEqual(["mint-dark", "mint"]);
  });

  it("is what the next start finds in the cached record", async () => {
    ownProfile.set({ id: "1", username: "anna", active_theme: "mint" });
    start().select(mintDark);
    // read before the server knew
    ownProfile.set({ id: "1", username: "anna", active_theme: "mint" });
    // When the server has answered, the choice is written into the cached profile a second time,
    // over the stale one set above. Without that the next start would follow the profile back to
    // mint.
    await settle();
    const { follow, active } = start();
    await follow(ownProfile.get()?.active_theme);
    expect(active()).toBe("mint-dark");
  });

  it("survives profiles that were asked for before the server knew of it", async () => {
    const { select, follow, countChoices, active } = start();
    // The count is 0 here, 1 after the choice and 2 once the server has answered. The first
    // `follow` below is held off because the choice is still untold; after that, profiles asked
    // for at 0 or 1 are dropped, and only one asked for at 2 may bring mint back.
    const before = countChoices();
    select(mintDark);
    const meanwhile = countChoices();
    await follow("mint", meanwhile);
    expect(active()).toBe("mint-dark");
    await settle();
    await follow("mint", before);
    await follow("mint", meanwhile);
    expect(active()).toBe("mint-dark");
    await follow("mint", countChoices());
    expect(active()).toBe("mint");
  });

  it("holds when the server can't be reached, and is sent when it can", async () => {
    const { select, follow, server, active, tellAgain } = start();
    server.isOffline = true;
    select(mintDark);
    await settle();
    // Following with an untold choice tries to send that choice instead, which fails again here.
    await follow("mint"); // a profile from before
    await settle();
    expect([active(), server.told]).toEqual(["mint-dark", []]);
    server.isOffline = false;
    tellAgain();
    await settle();
    // Nothing is untold any more, so this second call must not send the id twice.
    tellAgain();
    await settle();
    expect(server.told).toEqual(["mint-dark"]);
    await follow("mint"); // chosen since, on another device
    expect(active()).toBe("mint");
  });

  it("is sent by the next start when the page closed before it was", async () => {
    const { select, server } = start();
    // Never settles, so the choice stays marked as untold in storage, just as when a page closes
    // too early. The store looks the method up at each call, so replacing it here is enough.
    server.setActiveTheme = () => new Promise(() => {});
    select(mintDark);
    const next = start();
    await next.follow("mint");
    await settle();
    expect([next.active(), next.server.told]).toEqual(["mint-dark", ["mint-dark"]]);
  });

  it("isn't sent in the name of whoever signs in next", async () => {
    const { select, server, forgetAccount } = start();
    server.isOffline = true;
    select(mintDark);
    await settle();
    // Clears the untold mark but leaves the theme stored. The next start thus has nothing to send,
    // and is free to follow the new profile to mint.
    forgetAccount();
    const next = start();
    await next.follow("mint");
    await settle();
    expect([next.active(), next.server.told]).toEqual(["mint", []]);
  });

  it("survives a theme that was being fetched", async () => {
    const { select, follow, server, active } = start();
    const following = follow("77");
    // Raises the turn that `follow` noted before fetching, so the answer below comes too late and
    // is dropped.
    select(mintDark, false);
    server.answer(own);
    await following;
    expect(active()).toBe("mint-dark");
  });

  it("stays the last of several when an earlier one is slow to arrive", async () => {
    const arrived: string[] = [];
    let release = () => {};
    const store = createThemeStore({
      getTheme: async () => own,
      setActiveTheme: async (id) => {
        if (id === "mint-dark") await new Promise<void>((resolve) => (release = resolve));
        arrived.push(id);
      },
    });
    store.select(mintDark);
    // Lets the first request leave. An id that is no longer active when its turn comes is skipped,
    // so without this pause only mint would be told.
    await settle();
    store.select(mint);
    await settle();
    release();
    await settle();
    expect(arrived).toEqual(["mint-dark", "mint"]);
  });
});

it("holds in every tab at once, whatever an older profile says there", async () => {
  const [here, there] = [start(), start()];
  // Stands in for storage events, which a browser sends to other documents but not to the one that
  // wrote.
  const hear = () => {
    for (const key of ["velk-theme-def", "velk-theme-untold", "velk-theme-sync"]) there.hearOtherTab(key);
  };
  here.server.isOffline = true;
  const askedAt = there.countChoices();
  here.select(own);
  hear();
  // This tab has heard of the choice and of its being untold, so it sends 77 itself instead of
  // going back to mint. The second call finds that sending under way and adds nothing.
  await there.follow("mint", askedAt);
  await there.follow("mint");
  await settle();
  expect([there.active(), there.server.told]).toEqual(["77", ["77"]]);

  here.setSynced(false);
  hear();
  await there.follow("mint");
  expect(there.active()).toBe("77");
});

it("fetches a followed theme that this device doesn't know, and doesn't send it back", async () => {
  const { follow, server, active } = start();
  const following = follow("77");
  server.answer(own);
  await following;
  expect([active(), server.told]).toEqual(["77", []]);
});

it("shows an edited theme at once when it is the active one", () => {
  const { setCustom, state } = start({ "velk-theme": "77", "velk-theme-def": own });
  const edited = { ...own, colors: { ...own.colors, background: "#000000" } };
  setCustom([edited]);
  expect(state.get().active).toBe(edited);
  expect(root.style.getPropertyValue("--background")).toBe("0 0% 0%");
  // Removing a theme from the list doesn't take it off: without a match the active record stays.
  setCustom([]);
  expect(state.get().active).toBe(edited);
});

it("keeps a tried-on theme on screen while another is chosen", async () => {
  const { setTryOn, select, state, server } = start();
  setTryOn({ ...own, name: "" }, "/profile/themes/77");
  await vi.waitFor(() => expect(root.dataset.theme).toBe("custom"));
  // Becomes the active theme and is told to the server, but the document is left alone while
  // something is tried on.
  select(mintDark);
  await settle();
  expect([root.dataset.theme, shownTheme(state.get()).id, server.told]).toEqual([
    "custom",
    "77",
    ["mint-dark"],
  ]);
  setTryOn(null);
  await vi.waitFor(() => expect(root.dataset.theme).toBe("mint-dark"));
});

it("follows a theme that is being tried on without a transition for each step", async () => {
  const { setTryOn, state } = start();
  setTryOn({ ...own, name: " " }, "/profile/themes/new");
  // The first look is animated. Only when its transition is over can the next step show that it
  // starts none.
  await vi.waitFor(() => expect(root.classList).not.toContain("theme-vt"));
  setTryOn({ ...own, colors: { ...own.colors, background: "#000000" } });
  expect(root.style.getPropertyValue("--background")).toBe("0 0% 0%");
  expect(root.classList).not.toContain("theme-vt");
  setTryOn(null);
  expect(root.classList).toContain("theme-vt");
  expect(state.get().tryOn).toBeNull();
});

it("leaves the list of own themes to nobody, and the theme itself on", () => {
  const { setCustom, forgetAccount, select } = start();
  setCustom([own]);
  select(own, false);
  forgetAccount();
  const next = start();
  expect([next.state.get().custom, next.active()]).toEqual([[], "77"]);
});

it("ends with the last theme when switches overlap", async () => {
  const { select, setCustom } = start();
  const edited = { ...own, colors: { ...own.colors, background: "#000000" } };
  select(mintDark, false);
  select(own, false);
  setCustom([edited]); // applied at once, before the transitions get to their change
  expect(root.classList).toContain("theme-vt");
  // The two switches make their change late. Waiting until the class is gone proves that neither
  // painted its older colours over the edited ones.
  await vi.waitFor(() => expect(root.classList).not.toContain("theme-vt"));
  expect(root.style.getPropertyValue("--background")).toBe("0 0% 0%");
});

it("leaves nothing behind in the old colours when it switches", async () => {
  const { select } = start();
  const field = document.createElement("input");
  // With five seconds to run, a transition started by the switch would still be there when the
  // checks below look for it.
  field.style.cssText = "background: hsl(var(--background)); transition: background-color 5s";
  document.body.append(field);
  const light = getComputedStyle(field).backgroundColor;
  select(mintDark, false);
  await vi.waitFor(() => expect(root.dataset.theme).toBe("mint-dark"));
  expect(field.getAnimations()).toEqual([]);
  expect(getComputedStyle(field).backgroundColor).not.toBe(light);
  field.remove();
});
