/** The files that come after the first download: what shares one, and which of them wait in the browser's cache. */

export const AHEAD_FILE = "ahead.json";

/** Looks for letters of closed tabs while the list of chats is still on its way, which mustn't wait for a larger file. */
const EARLY = ["inheriting", "notes", "pace"].map((name) => `/stores/outgoing/${name}.ts`);
/** Loaded after each start. */
const WINDOW = "/components/conversation/window/ChatWindow.tsx";
const CHANNEL = "/components/feeds/frame/ChannelView.tsx";
/** What people open most, besides the chats, and what can't wait for a download. */
const OPENED_MOST = [
  "/components/calls/host/Host.tsx",
  "/components/music/library/Music.tsx",
  "/components/account/profile/hub/Profile.tsx",
  "/components/account/appearance/ProfileAppearance.tsx",
  "/components/account/sound/ProfileNotifications.tsx",
];

/** So many late parts need a module that it doesn't come with the window of a chat, where they would all wait for that. */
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
      name: "letters",
      test: (id) => EARLY.some((part) => id.endsWith(part)),
      priority: 4,
      includeDependenciesRecursively: false,
    },
    { name: "shared", minShareCount: MOST_SHARED, priority: 3, includeDependenciesRecursively: false },
    { name: "window", test: (id) => id.endsWith(WINDOW), priority: 2 },
    { name: "channel", test: (id) => id.endsWith(CHANNEL), priority: 1 },
    { name: "icons", test: /\/lucide-react\//, priority: 0, includeDependenciesRecursively: false },
  ],
};

/**
 * Lists the files of what is opened most. The client lets the browser fetch them ahead: code that is imported ahead
 * would take memory for as long as the page stands, whether anybody opens it or not.
 * @returns {import("vite").Plugin}
 */
export const filesAhead = () => ({
  name: "files-ahead",
  apply: "build",
  generateBundle(_, bundle) {
    const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
    /** All files that the parts need. @param {string[]} parts */
    const filesOf = (parts) => {
      /** @type {Set<string>} */
      const files = new Set();
      const take = (/** @type {string} */ name) => {
        const file = bundle[name];
        if (files.has(name) || file?.type !== "chunk" || file.isEntry) return;
        files.add(name);
        file.imports.forEach(take);
      };
      for (const part of parts) {
        const chunk = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(part)));
        if (!chunk) this.error(`No such part: ${part}`);
        take(chunk.fileName);
      }
      return files;
    };
    const known = filesOf([WINDOW, CHANNEL]);
    const ahead = [...filesOf(OPENED_MOST)].filter((name) => !known.has(name));
    this.emitFile({ type: "asset", fileName: AHEAD_FILE, source: JSON.stringify(ahead) });
  },
});
