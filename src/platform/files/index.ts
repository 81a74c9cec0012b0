export { takeFiles, useFileUrl } from "./chosen";
export { copyText } from "./copy";
export { refuseStrayFiles } from "./drops";
export { saveFileToDevice } from "./save";
