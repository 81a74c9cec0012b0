import { type MouseEvent, useEffect, useState } from "react";
import type { Action, EffectKind, NotificationSound, Sticker } from "@/server/api/records";
import { useSoftStyle } from "@/stores/theme";
import { ActionsTab } from "./ActionsTab";
import { EmojiPicker } from "./emoji/EmojiPicker";
import { SoundsTab, type SoundsToChoose } from "./sounds/SoundsTab";
import { StickerDesk } from "./stickers/desk";
import { AddingLayers } from "./stickers/layers";
import { StickersTab } from "./stickers/StickersTab";
import { TabBar } from "./TabBar";
import { firstTab, offeredTabs, type PickerTabId, panelSize, rememberTab } from "./tabs";

/** A custom emoji on its way into a text. */
export interface PickedEmoji {
  id: string;
  url: string;
  /** Takes the colour of the text. */
  repaint?: boolean;
}

export interface StickerPickerProps {
  onSelect: (sticker: Sticker, effect?: EffectKind) => void;
  sounds?: SoundsToChoose;
  selectedSoundId?: string | null;
  /** null takes the chosen one away. */
  onSelectSound: (sound: NotificationSound | null) => void;
  /** Without it there are no actions. */
  onSelectAction?: (action: Action) => void;
  /** Without it there are no emoji. */
  onInsertEmoji?: (emoji: string, custom?: PickedEmoji) => void;
  /** Standard emoji too; phones have them on their keyboard. */
  standardEmoji?: boolean;
  /** Without it nothing can be drawn. */
  onDraw?: () => void;
}

/** The message field keeps the focus while the panel is open, unless a field of the panel is pressed. */
const keepFocus = (event: MouseEvent<HTMLElement>): void => {
  const target = event.target as HTMLElement;
  // React also reports presses in sheets that the panel has opened: they lie outside its element
  if (event.currentTarget.contains(target) && !target.closest("input")) event.preventDefault();
};

/** Opens beside the field in which one writes. */
export default function StickerPicker(props: StickerPickerProps) {
  const { standardEmoji = true, onInsertEmoji, onSelectAction, onSelect, onDraw } = props;
  const isSoft = useSoftStyle();
  const [chosen, setChosen] = useState(() => firstTab(props));
  const [desk] = useState(() => new StickerDesk());
  useEffect(() => desk.adding.abandon, [desk]);
  const tabs = offeredTabs(props);
  const tab = tabs.some(({ id }) => id === chosen) ? chosen : firstTab(props);
  const open = (next: PickerTabId) => {
    setChosen(next);
    rememberTab(next);
  };
  const bar = <TabBar tabs={tabs} open={tab} onOpen={open} isSoft={isSoft} />;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is
    <div
      onMouseDown={keepFocus}
      style={panelSize(isSoft, tab)}
      className={
        isSoft
          ? "focus-inside relative flex flex-col select-none [--panel-foot:52px]"
          : "focus-inside relative flex flex-col select-none [--panel-foot:0px]"
      }
    >
      {!isSoft && bar}
      {tab === "emoji" && onInsertEmoji && (
        <EmojiPicker onPick={onInsertEmoji} standard={standardEmoji} className="min-h-0 flex-1" />
      )}
      {tab === "stickers" && <StickersTab desk={desk} onSelect={onSelect} onDraw={onDraw} />}
      {tab === "sounds" && (
        <SoundsTab
          sounds={props.sounds ?? []}
          selectedId={props.selectedSoundId ?? null}
          onSelect={props.onSelectSound}
        />
      )}
      {tab === "actions" && onSelectAction && <ActionsTab onSelect={onSelectAction} />}
      <AddingLayers adding={desk.adding} />
      {isSoft && bar}
    </div>
  );
}
