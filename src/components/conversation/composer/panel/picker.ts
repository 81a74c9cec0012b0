import type { ComponentType } from "react";
import type { Action, EffectKind, NotificationSound, Sticker } from "@/server/api/records";
import type { InsertedEmoji } from "../text/ranges";

export interface StickerPickerProps {
  onSelect: (sticker: Sticker, effect?: EffectKind) => void;
  sounds: readonly NotificationSound[];
  selectedSoundId: string | null;
  /** null takes the chosen one away. */
  onSelectSound: (sound: NotificationSound | null) => void;
  /** Without it there are no actions. */
  onSelectAction?: (action: Action) => void;
  onInsertEmoji: (emoji: string, custom?: InsertedEmoji) => void;
  /** Standard emoji too; phones have them on their keyboard. */
  standardEmoji: boolean;
  onDraw: () => void;
}

/** What the panel beside the field shows. Until it exists no button leads to it. */
export const stickerPicker: { Part: ComponentType<StickerPickerProps> | null } = { Part: null };
