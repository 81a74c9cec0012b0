/*
 * Offers the other ways to send what is in the composer: silently, with an effect, or later. What
 * is offered follows the composer's store, and each choice closes the menu before it acts. Silent
 * sending and effects go through sendComposed, while scheduling opens another overlay on the same
 * window state.
 */
import { BellOff, CalendarClock } from "lucide-react";
import type { OverlayProps } from "@/components/conversation/state";
import { EFFECT_TEXT_LIMIT, EffectMenu, fitsEffectLimit } from "@/components/stickers/effects";
import { translateInContext, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { ChatKind } from "@/server/api/records";
import { type SendOptions as Options, sendComposed, writtenText } from "./sending";

/** The server schedules messages in these chats only. */
const SCHEDULING: readonly (ChatKind | null)[] = ["direct", "group", "saved"];

/** How the written message may go out besides at once and with a sound. */
export function SendOptions({ state, overlay, onClose }: OverlayProps<"send-options">) {
  const t = useT();
  // read from the store: one may go on typing until the menu has loaded
  const written = useStore(state.composer);
  const preview = writtenText(written);
  // Effects and scheduling need a bare text: an attachment, a chosen sound or an empty text rules
  // out both, and leaves silent sending.
  const isText = preview.text !== "" && written.attachments.length === 0 && !written.chosenSound;
  const canWait = isText && SCHEDULING.includes(state.conversation.kind.get());
  const send = (options: Options) => {
    // The menu goes first, then the message. The refocus: false stands after the spread, so no
    // option can override it.
    onClose();
    sendComposed(state, { ...options, refocus: false });
  };
  const schedule = () => {
    onClose();
    state.open({ kind: "schedule" });
  };
  const silently = {
    key: "silent",
    icon: <BellOff size={22} />,
    label: translateInContext("sending", "Без звука"),
    hint: t("Уведомление придёт без звука"),
    onPick: () => send({ silent: true }),
  };
  const later = {
    key: "later",
    icon: <CalendarClock size={22} />,
    label: t("Отложить"),
    hint: t("Отправится в выбранное время"),
    onPick: schedule,
  };
  return (
    <EffectMenu
      preview={preview}
      actions={canWait ? [silently, later] : [silently]}
      effects={isText && fitsEffectLimit(preview.text)}
      effectsNote={isText ? t("Эффекты — для сообщений до {n} знаков", { n: EFFECT_TEXT_LIMIT }) : undefined}
      onPick={(effect) => send({ effect })}
      onClose={() => {
        // The overlay itself says whether the field gets the focus back; a long touch on the send
        // button opens it with refocus: false.
        onClose();
        if (overlay.refocus) state.field.current?.focus();
      }}
    />
  );
}
