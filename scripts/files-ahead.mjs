/**
 * Lists the files of the screens that people open most. The client lets the browser fetch them ahead into its cache: code
 * that is imported ahead would take memory for as long as the page stands, whether its screen is opened or not.
 */

export const LIST_FILE = "ahead.json";

const SCREENS = [
  "components/music/library/Music.tsx",
  "components/account/profile/hub/Profile.tsx",
  "components/account/appearance/ProfileAppearance.tsx",
  "components/account/sound/ProfileNotifications.tsx",
  "components/feeds/frame/ChannelView.tsx",
];

/** @returns {import("vite").Plugin} */
export function filesAhead() {
  return {
    name: "files-ahead",
    apply: "build",
    generateBundle(_, bundle) {
      /** @type {Set<string>} */
      const files = new Set();
      const take = (/** @type {string} */ name) => {
        const file = bundle[name];
        if (files.has(name) || file?.type !== "chunk" || file.isEntry) return;
        files.add(name);
        for (const style of file.viteMetadata?.importedCss ?? []) files.add(style);
        file.imports.forEach(take);
      };
      const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
      for (const screen of SCREENS) {
        const chunk = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(screen));
        // pages beside the client have none of them
        if (chunk) take(chunk.fileName);
        else if (chunks.some(({ name }) => name === "index")) this.error(`No such screen: ${screen}`);
      }
      this.emitFile({ type: "asset", fileName: LIST_FILE, source: JSON.stringify([...files]) });
    },
  };
}
