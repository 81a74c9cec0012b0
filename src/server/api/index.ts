export {
  ApiError,
  getFreshAccessToken,
  hasAccessToken,
  isUploadCancelled,
  mediaUrl,
  uploadTargets,
  WS_URLS,
} from "@/server/http";
export { actionName } from "./action-name";
export { api } from "./all";
export type { CallOptions } from "./operation";
export type { GroupSettings } from "./operations/chats";
export { firstApi } from "./operations/first";
export { type MediaKind, type MessageToSend, type ScheduledText, trackFileName } from "./operations/messages";
export type { KeyTransfer } from "./operations/secret";
export type { SoundToAdd } from "./operations/sounds";
export type * from "./records";
export { type Asked, askUntilAnswered, useAsked } from "./useAsked";
