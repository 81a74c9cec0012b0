export { takeFiles, useFileUrl } from "./chosen";
export { copyText } from "./copy";
export { refuseStrayFiles } from "./drops";
export { readableFileName, withoutExtension } from "./names";
export { saveFileToDevice } from "./save";
