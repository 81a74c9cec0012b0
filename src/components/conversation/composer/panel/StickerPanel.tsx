/*
 * Shows the sticker picker under the control of PanelMotion and turns each choice into a send, a
 * change of the composer's state or another overlay. The outer component stays mounted and fetches
 * ahead; the inner one exists while the panel is open, so its listeners and its request for sounds
 * begin and end with it. Stickers and actions go out through the sending functions, but a sound
 * waits in the composer's state for the next message.
 */
import { type RefObject, useEffect } from "react";
import type { WindowState } from "@/components/conversation/state";
import { classes } from "@/components/kit";
import { StickerPicker } from "@/components/stickers/picker";
import { after } from "@/platform/cleanup";
import { isTouchFirst } from "@/platform/host";
import { useStore } from "@/platform/store";
import { useBackAction, useNarrowScreen } from "@/platform/viewport";
import type { Action, NotificationSound } from "@/server/api/records";
import { sendActionMessage, sendSticker } from "../sending";
import type { ComposerField } from "../text/ComposerField";
import type { PanelMotion } from "./PanelMotion";
import { stickerPicker } from "./picker";
import { closeAfterPressBeside } from "./press-beside";
import { prefetchSounds, useSounds } from "./sounds";

/** What the panel itself opens elsewhere on the page. */
const OWN_LAYERS = "[data-sticker-portal], [data-keep-panel]";

/** The chat comes first. */
const PREFETCH_DELAY_MS = 2000;

interface StickerPanelProps {
  state: WindowState;
  field: ComposerField;
  panel: PanelMotion;
  /** Presses in it leave the panel open. */
  composer: RefObject<HTMLElement | null>;
  isSoft: boolean;
  isActive: boolean;
}

export function StickerPanel({ isActive, ...props }: StickerPanelProps) {
  const isOpen = useStore(props.panel.isOpen);
  // The returned function cancels the timer, so a window that stops being active within the two
  // seconds fetches nothing.
  useEffect(() => {
    if (!isActive) return;
    return after(PREFETCH_DELAY_MS, () => {
      void StickerPicker.prefetch();
      prefetchSounds();
    });
  }, [isActive]);
  return isOpen && stickerPicker.Part && <OpenPanel {...props} Picker={stickerPicker.Part} />;
}

function OpenPanel({
  state,
  field,
  panel,
  composer,
  isSoft,
  Picker,
}: Omit<StickerPanelProps, "isActive"> & { Picker: NonNullable<typeof stickerPicker.Part> }) {
  const sounds = useSounds();
  const isNarrow = useNarrowScreen();
  const isGroup = useStore(state.conversation.kind, (kind) => kind === "group");
  const takesActions = useStore(state.conversation.kind, (kind) => kind !== "saved" && kind !== "secret");
  const soundId = useStore(state.composer, ({ chosenSound }) => chosenSound?.id ?? null);
  useBackAction(true, panel.close);
  // The composer counts as inside, so a press on the field doesn't close the panel here;
  // PanelMotion can then exchange it for the keyboard.
  useEffect(
    () =>
      closeAfterPressBeside(
        (target) => composer.current?.contains(target) === true || target.closest(OWN_LAYERS) !== null,
        panel.close,
      ),
    [panel, composer],
  );

  const chooseSound = (chosenSound: NotificationSound | null) => {
    state.composer.set((held) => ({ ...held, chosenSound }));
    // Null takes the choice back and leaves the panel open for another one.
    if (chosenSound) panel.close();
  };
  const chooseAction = (action: Action) => {
    panel.close();
    // In a group an action needs somebody to aim at, unless it is solo: the sheet asks for that
    // person first. Elsewhere it is sent without a target.
    if (isGroup && !action.solo) state.open({ kind: "action-target", action });
    else sendActionMessage(state, action);
  };
  // PanelMotion animates the height of this very element. While it waits for the keyboard to go,
  // attaching sets the height to 0, so the panel doesn't stand above the keyboard at full size.
  return (
    <div ref={panel.attach} className={classes("overflow-clip rounded-card", !isSoft && "mb-1.5")}>
      <Picker
        onSelect={(sticker, effect) => {
          panel.close();
          sendSticker(state, sticker, effect);
        }}
        sounds={sounds}
        selectedSoundId={soundId}
        onSelectSound={chooseSound}
        onSelectAction={takesActions ? chooseAction : undefined}
        onInsertEmoji={(emoji, custom) => field.insertAtCaret(emoji, custom, { focus: !isTouchFirst() })}
        standardEmoji={!isNarrow}
        onDraw={() => {
          panel.close();
          state.open({ kind: "graffiti", draw: true });
        }}
      />
    </div>
  );
}
