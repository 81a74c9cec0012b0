export { installAppMenu } from "./app-menu";
export { attachContextMenu } from "./context-menu";
export type { MenuParts } from "./parts";
export { prepareTranslator, registerTranslateShortcut } from "./translate";
export { createTray } from "./tray";
