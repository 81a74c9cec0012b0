import { readStored, readStoredJson, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import type { Theme } from "@/server/api/records";
import { patchOwnProfile } from "@/stores/profile";
import { applyThemeToDocument, switchThemeAnimated } from "./apply";
import { DEFAULT_THEME, resolveOfferedTheme } from "./catalog";
import { normalizeTheme } from "./normalize";

const ID_KEY = "velk-theme";
/** The whole active theme: shown before the network answers, and read by the boot splash. */
const RECORD_KEY = "velk-theme-def";
/** Belongs to the account, like the untold choice below. The others belong to the device, and survive a sign-out. */
const CUSTOM_KEY = "velk-themes";
const SYNC_KEY = "velk-theme-sync";
/** The id of a choice that the server hasn't taken yet. */
const UNTOLD_KEY = "velk-theme-untold";

/** A theme shown for a look, without being chosen. */
export interface ThemeTryOn {
  theme: Theme;
  /** Path of the editor to return to. */
  from: string;
}

interface ThemeState {
  /** What is stored and follows the user to other devices. */
  active: Theme;
  /** Own and installed themes. */
  custom: readonly Theme[];
  tryOn: ThemeTryOn | null;
  /** Whether this device shares its theme with the user's other devices. */
  isSynced: boolean;
}

/** The server, as far as themes need it. */
interface ThemeServer {
  setActiveTheme(id: string): Promise<unknown>;
  getTheme(id: string): Promise<unknown>;
}

/** What everybody sees: the tried-on theme first. */
export const shownTheme = (state: ThemeState): Theme => state.tryOn?.theme ?? state.active;

export function createThemeStore(server: ThemeServer) {
  const state = createStore<ThemeState>({
    active: DEFAULT_THEME,
    custom: [],
    tryOn: null,
    isSynced: true,
  });
  /** Rises with every own choice, and when the server has answered it: older profiles are out of date. */
  let choices = 0;
  /** Rises with every choice, followed theme or switch of the setting: a theme still being fetched is dropped then. */
  let turn = 0;
  /** The server still names a theme that this device has replaced, such as a retired one. */
  let mustCorrectServer = false;
  let told: Promise<unknown> = Promise.resolve();
  /** Choices on their way to the server. */
  let telling = 0;
  /** The choice that the server hasn't taken yet, also stored. Until it has, the profile names an older theme. */
  let untoldId: string | null = null;

  const patch = (change: Partial<ThemeState>) => state.set((current) => ({ ...current, ...change }));

  function setUntold(id: string | null): void {
    untoldId = id;
    writeStored(UNTOLD_KEY, id, "account");
  }

  function storeActive(theme: Theme): void {
    writeStored(ID_KEY, theme.id, "device");
    writeStored(RECORD_KEY, JSON.stringify(theme), "device");
  }

  function activate(theme: Theme): void {
    storeActive(theme);
    wear(theme);
  }

  function wear(theme: Theme): void {
    const { active, tryOn } = state.get();
    if (!tryOn) {
      if (theme.id === active.id) applyThemeToDocument(theme);
      else switchThemeAnimated(theme);
    }
    patch({ active: theme });
  }

  /** Writes the choice into the cached profile, which the next start follows before it has a fresh one. */
  function noteInProfile(id: string): void {
    if (id === state.get().active.id) patchOwnProfile({ active_theme: id });
  }

  /** Tells the server in the background. A choice that doesn't arrive stays on this device, and is sent again later. */
  function tellServer(): void {
    const { id } = state.get().active;
    noteInProfile(id);
    setUntold(id);
    telling += 1;
    // one after another: of two at once the server might keep the older
    told = told
      .then(() => (id === state.get().active.id ? server.setActiveTheme(id) : undefined))
      .then(() => {
        // once more: a profile read meanwhile has brought back the old theme
        noteInProfile(id);
        if (untoldId === id) setUntold(null);
      })
      .catch(() => {})
      .then(() => {
        choices += 1;
        telling -= 1;
      });
  }

  /** Sends a choice again that was made without a network, or just before the page closed. */
  function tellAgain(): void {
    if (!untoldId || telling > 0 || !state.get().isSynced) return;
    if (untoldId === state.get().active.id) tellServer();
    else setUntold(null);
  }

  function init(): void {
    const id = readStored(ID_KEY);
    const custom = readStoredJson(CUSTOM_KEY);
    const record = readStoredJson(RECORD_KEY) as { id?: unknown } | null | undefined;
    const active =
      resolveOfferedTheme(id) ?? (id && record?.id === id ? normalizeTheme(record) : DEFAULT_THEME);
    if (id && active.builtin && active.id !== id) mustCorrectServer = true;
    // another tab may have stored another theme's record beside this id: the next start would begin in its colours
    if (id && (active.id !== id || record?.id !== active.id)) storeActive(active);
    untoldId = readStored(UNTOLD_KEY);
    applyThemeToDocument(active);
    patch({
      active,
      custom: Array.isArray(custom) ? custom.map((theme) => normalizeTheme(theme)) : [],
      isSynced: readStored(SYNC_KEY) !== "0",
    });
  }

  function select(theme: Theme, push = true): void {
    choices += 1;
    turn += 1;
    activate(theme);
    if (push && state.get().isSynced) tellServer();
  }

  function setCustom(custom: readonly Theme[]): void {
    writeStored(CUSTOM_KEY, JSON.stringify(custom), "account");
    const { active, tryOn } = state.get();
    const changed = active.builtin ? undefined : custom.find((theme) => theme.id === active.id);
    if (changed) {
      // another tab may have chosen another theme since: the stored record must stay that one's
      if (readStored(ID_KEY) === changed.id) storeActive(changed);
      if (!tryOn) applyThemeToDocument(changed);
    }
    patch({ custom, active: changed ?? active });
  }

  function setTryOn(theme: Theme | null, from = ""): void {
    const isRunning = state.get().tryOn !== null;
    if (!theme && !isRunning) return;
    // an unnamed theme stays unnamed: `normalizeTheme` would give it the default one's name
    const tryOn = theme && { theme: { ...normalizeTheme(theme), name: theme.name.trim() }, from };
    // while a colour is dragged each step shows at once: animating them all would take most of the frames
    const show = theme && isRunning ? applyThemeToDocument : switchThemeAnimated;
    show(tryOn?.theme ?? state.get().active);
    patch({ tryOn });
  }

  function setSynced(isSynced: boolean): void {
    choices += 1;
    turn += 1;
    writeStored(SYNC_KEY, isSynced ? "1" : "0", "device");
    patch({ isSynced });
    if (isSynced) tellServer();
  }

  async function follow(id: string | null | undefined, askedAt = choices): Promise<void> {
    if (untoldId) {
      tellAgain();
      return;
    }
    if (!id || !state.get().isSynced || telling > 0 || askedAt !== choices) return;
    turn += 1;
    const asked = turn;
    const { active, custom } = state.get();
    const known = resolveOfferedTheme(id) ?? custom.find((theme) => theme.id === id);
    if (known && known.id !== id) {
      const isNews = known.id !== active.id || mustCorrectServer;
      mustCorrectServer = false;
      if (isNews) select(known);
      return;
    }
    if (id === active.id) return;
    if (known) {
      activate(known);
      return;
    }
    const fetched = await server.getTheme(id).catch(() => null);
    // dropped when another theme was chosen or followed meanwhile, or syncing was switched off
    if (fetched && asked === turn) activate(normalizeTheme(fetched));
  }

  /** What is chosen in another tab holds in this one: the entry with this key has changed there. */
  function hearOtherTab(key: string | null): void {
    if (key === UNTOLD_KEY) untoldId = readStored(key);
    if (key === SYNC_KEY) patch({ isSynced: readStored(key) !== "0" });
    if (key !== RECORD_KEY) return;
    choices += 1;
    turn += 1;
    wear(normalizeTheme(readStoredJson(key)));
  }

  return {
    state,
    countChoices: () => choices,
    init,
    select,
    setCustom,
    setTryOn,
    setSynced,
    follow,
    tellAgain,
    hearOtherTab,
    /** At signing out: the account's own themes go, but the client goes on looking as it does. */
    forgetAccount() {
      setUntold(null);
      writeStored(CUSTOM_KEY, null);
      patch({ custom: [] });
    },
  };
}
