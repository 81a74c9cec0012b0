/** What people have begun to write and not sent: by chat, by feed, and under each post. */
export { type HalfEdit, inheritEdit, keepEdit, leftEdit, putOffEdit } from "./edits";
export { followDraft, keepDraft, returnToDraft, saveDelayMs } from "./fields";
export { type Answered, readAllDrafts, readDraft, readWholeDraft, saveDraft } from "./texts";
