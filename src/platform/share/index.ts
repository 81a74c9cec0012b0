export { installAndroidImagePaste } from "./image-paste";
export { collectShared, readShareInbox, unplacedShare } from "./inbox";
export { SHARE_PENDING_EVENT, type SharedPayload, setPendingShare, takeSharedPayload } from "./pending";
