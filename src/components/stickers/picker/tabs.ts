import { readStored, writeStored } from "@/platform/storage";
import type { StickerPickerProps } from "./StickerPicker";

const STORAGE_KEY = "velk:picker-tab";

const TABS = [
  { id: "emoji", label: "Эмодзи" },
  { id: "stickers", label: "Стикеры" },
  { id: "sounds", label: "Звуки" },
  { id: "actions", label: "Действия" },
] as const;

export type PickerTab = (typeof TABS)[number];
export type PickerTabId = PickerTab["id"];

type Offer = Pick<StickerPickerProps, "onInsertEmoji" | "onSelectAction" | "standardEmoji">;

export const offeredTabs = ({ onInsertEmoji, onSelectAction }: Offer): PickerTab[] =>
  TABS.filter(({ id }) => (id !== "emoji" || onInsertEmoji) && (id !== "actions" || onSelectAction));

/** The tab of the last time, if it is offered here. */
export function firstTab(offer: Offer, last = readStored(STORAGE_KEY)): PickerTabId {
  const offered = offeredTabs(offer);
  const usual = offered[0]?.id === "emoji" && offer.standardEmoji !== false ? "emoji" : "stickers";
  return offered.find(({ id }) => id === last)?.id ?? usual;
}

export const rememberTab = (tab: PickerTabId): void => writeStored(STORAGE_KEY, tab, "device");

/** What a phone on its side still has to show above it: the chat's header and the field. */
const ROOM_PX = 150;

/** Fixed, so that the chat above moves once when the panel opens and not again. */
export const panelSize = (isSoft: boolean, tab: PickerTabId) => ({
  height: isSoft ? 328 : tab === "emoji" ? 288 : 256,
  maxHeight: `calc(var(--app-height, 100dvh) - ${ROOM_PX}px)`,
});
