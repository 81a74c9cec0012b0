export { copyText } from "./copy";
export { saveFileToDevice } from "./save";
