export { installAndroidImagePaste } from "./image-paste";
export { collectShared, readShareInbox, unplacedShare } from "./inbox";
export { type SharedPayload, setPendingShare, takeSharedPayload } from "./pending";
