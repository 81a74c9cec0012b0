export { takeFiles, useFileUrl } from "./chosen";
export { copyText } from "./copy";
export { refuseStrayFiles } from "./drops";
export { readableFileName } from "./names";
export { saveFileToDevice } from "./save";
