/** The files that come after the first download: what shares one, and which of them wait in the browser's cache. */
import { findPage } from "./first-download.mjs";

export const AHEAD_FILE = "ahead.json";

/**
 * Code that runs while the chat list is still loading: it gets a small file of its own, and needn't wait for a larger
 * one.
 */
const EARLY = ["/stores/outgoing/inheriting.ts"];
/** Code that may come with the window of a chat, though the first download asks for it: most starts don't need it. */
const WITH_WINDOW = ["/src/carriers.ts", "/server/secret/operations.ts", "/stores/player/controls.ts"];
/** Loaded after each start. */
const WINDOW = "/components/conversation/window/ChatWindow.tsx";
const CHANNEL = "/components/feeds/frame/ChannelView.tsx";
/** What people open most besides the chats, and calls, which can't wait for a download. */
const OPENED_MOST = [
  "/components/calls/host/Host.tsx",
  "/components/music/library/Music.tsx",
  "/components/account/profile/hub/Profile.tsx",
  "/components/account/appearance/ProfileAppearance.tsx",
  "/components/account/sound/ProfileNotifications.tsx",
];

/**
 * A module that so many late parts need goes into a shared file. In the chat window's file all of them would wait for
 * that.
 */
const MOST_SHARED = 20;

/**
 * By itself the build makes a file of each set of modules that the same parts need: eighty for the window of a chat,
 * which is loaded after each start, and each costs memory and time.
 * @type {import("vite").Rolldown.OutputOptions["codeSplitting"]}
 */
export const fileGroups = {
  groups: [
    // first of all: the other groups would take modules out of the first download; its page is not the one for broadcasts
    {
      name: "index",
      tags: ["$initial"],
      test: (id) => !/\/obs[./]/.test(id),
      priority: 5,
      includeDependenciesRecursively: false,
    },
    {
      name: "early",
      test: (id) => EARLY.some((part) => id.endsWith(part)),
      priority: 4,
    },
    { name: "shared", minShareCount: MOST_SHARED, priority: 3, includeDependenciesRecursively: false },
    { name: "window", test: (id) => id.endsWith(WINDOW), priority: 2 },
    { name: "channel", test: (id) => id.endsWith(CHANNEL), priority: 1 },
    { name: "icons", test: /\/lucide-react\//, priority: 0, includeDependenciesRecursively: false },
  ],
};

/** @typedef {import("vite").Rolldown.OutputBundle} Bundle */

/** Isn't fetched ahead: other languages' texts, a page of administrators, and what comes with the first animation. */
const RARE = /\/i18n\/(en|ko)\/|\/monitoring\/|\/lottie-web\//;

/** The file that a part is in. @param {Bundle} bundle @param {string} part */
const fileOf = (bundle, part) =>
  Object.values(bundle)
    .filter((file) => file.type === "chunk")
    .find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(part)));

/** Adds a file to the others, with what it needs beside the first download. @param {Bundle} bundle @param {Set<string>} files @param {string} name */
function addFile(bundle, files, name) {
  const file = bundle[name];
  if (files.has(name) || file?.type !== "chunk" || file.isEntry) return;
  files.add(name);
  for (const needed of file.imports) addFile(bundle, files, needed);
}

/** All files that the parts need beside the first download. @param {Bundle} bundle @param {string[]} parts */
function filesOf(bundle, parts) {
  /** @type {Set<string>} */
  const files = new Set();
  for (const part of parts) {
    const file = fileOf(bundle, part);
    if (!file) throw new Error(`No such part: ${part}`);
    addFile(bundle, files, file.fileName);
  }
  return files;
}

/**
 * Whatever shares a module with the window of a chat waits for the window's file, which is the largest of all. The start
 * would be slower with that, and nothing else would tell.
 * @returns {import("vite").Plugin}
 */
const earlyCode = () => ({
  name: "early-code",
  apply: "build",
  generateBundle(_, bundle) {
    const window = fileOf(bundle, WINDOW);
    const page = findPage(Object.values(bundle));
    const parts = page?.moduleIds.flatMap((id) => this.getModuleInfo(id)?.dynamicallyImportedIds ?? []);
    for (const part of new Set(parts)) {
      // components are opened by people, after the list is there
      const isCode = part.endsWith(".ts") && !WITH_WINDOW.some((name) => part.endsWith(name));
      if (!window || !isCode || !filesOf(bundle, [part]).has(window.fileName)) continue;
      const needed = new Set([part]);
      for (const id of needed)
        for (const other of this.getModuleInfo(id)?.importedIds ?? []) needed.add(other);
      const shared = window.moduleIds.filter((id) => needed.has(id));
      this.error(
        `${part} would bring the window of a chat into the start. They share:\n${shared.join("\n")}\n` +
          "Name it in scripts/late-files.mjs, under EARLY, or WITH_WINDOW if few starts need it.",
      );
    }
  },
});

/**
 * Lists the files of what people may open, the most opened ones first. The client lets the browser fetch them ahead, so
 * that everything opens without a network, too. Code that is imported ahead would take memory for as long as the page
 * stands, whether anybody opens it or not.
 * @returns {import("vite").Plugin}
 */
const filesAhead = () => ({
  name: "files-ahead",
  apply: "build",
  generateBundle(_, bundle) {
    const known = filesOf(bundle, [WINDOW, CHANNEL]);
    const files = new Set([...filesOf(bundle, OPENED_MOST), ...known]);
    const isRare = (/** @type {string} */ name) => {
      const file = bundle[name];
      return file?.type === "chunk" && file.moduleIds.some((id) => RARE.test(id));
    };
    const open = (/** @type {string[]} */ names) => {
      for (const name of names) if (!isRare(name)) addFile(bundle, files, name);
    };
    open(findPage(Object.values(bundle))?.dynamicImports ?? []);
    // also what is opened from the files that this adds
    for (const name of files) {
      const file = bundle[name];
      if (file?.type === "chunk") open(file.dynamicImports);
    }
    const ahead = [...files].filter((name) => !known.has(name));
    this.emitFile({ type: "asset", fileName: AHEAD_FILE, source: JSON.stringify(ahead) });
  },
});

export const lateFiles = () => [earlyCode(), filesAhead()];
