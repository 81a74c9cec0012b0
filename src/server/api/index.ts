import { account } from "./operations/account";
import { bots } from "./operations/bots";
import { channels } from "./operations/channels";
import { chats } from "./operations/chats";
import { community } from "./operations/community";
import { messages } from "./operations/messages";
import { music } from "./operations/music";
import { people } from "./operations/people";
import { secret } from "./operations/secret";
import { services } from "./operations/services";
import { sounds } from "./operations/sounds";
import { stickers } from "./operations/stickers";
import { themes } from "./operations/themes";
import { uploads } from "./operations/uploads";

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
export type { CallOptions } from "./operation";
export type { GroupSettings } from "./operations/chats";
export { type MediaKind, type MessageToSend, type ScheduledText, trackFileName } from "./operations/messages";
export type { KeyTransfer } from "./operations/secret";
export type { SoundToAdd } from "./operations/sounds";
export type * from "./records";
export { type Asked, useAsked } from "./useAsked";

/** Every operation of the server, by name: screens and services ask for things here and nowhere else. */
export const api = {
  ...account,
  ...bots,
  ...channels,
  ...chats,
  ...community,
  ...messages,
  ...music,
  ...people,
  ...secret,
  ...services,
  ...sounds,
  ...stickers,
  ...themes,
  ...uploads,
};
