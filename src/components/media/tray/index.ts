/** The files that are about to go out with a message or a post: taking them in, showing and changing them. */
export {
  type FileMode,
  Intake,
  pastedFiles,
  removeAttachment,
  replaceEditedPhoto,
  SOUNDS,
  type Tray,
} from "./attachments";
export { DropZone, windowAround } from "./DropZone";
export { TrayTiles } from "./TrayTiles";
