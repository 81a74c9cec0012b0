import type { WindowState } from "@/components/conversation/window";
import { navigate } from "@/platform/links";
import type { ChatAction } from "./entries";

const nothingYet = () => {};

/** What each entry of a chat's menu does. */
const DEEDS: Record<ChatAction, (state: WindowState) => void> = {
  profile: nothingYet,
  groupSettings: nothingYet,
  search: nothingYet,
  // comes with the calls
  call: nothingYet,
  addPeople: nothingYet,
  media: nothingYet,
  wallpaper: nothingYet,
  key: nothingYet,
  translation: nothingYet,
  moveKey: ({ chatId }) => navigate(`/profile/secret-transfer?give=1&chat=${encodeURIComponent(chatId)}`),
  secretChat: nothingYet,
};

/** Entries whose Parts aren't there yet: they aren't offered. */
export const MISSING: ReadonlySet<ChatAction> = new Set(
  (Object.keys(DEEDS) as ChatAction[]).filter((action) => DEEDS[action] === nothingYet),
);

export const performOnChat = (state: WindowState, action: ChatAction): void => DEEDS[action](state);
