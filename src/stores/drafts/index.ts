/** What people have begun to write and not sent: by chat, by feed, and under each post. */
export { type HalfEdit, keepEdit, leftEdit } from "./edits";
export { followDraft, keepDraft } from "./fields";
export { readAllDrafts, readDraft, saveDraft } from "./texts";
