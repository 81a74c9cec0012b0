import { useState } from "react";
import { classes, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { PlayerTrack } from "@/stores/player";
import { ChatPickerSheet } from "./ChatPicker";

/** Sends a track to a chat that the user picks. It may stand in a row that plays the track when tapped. */
export function ShareTrackButton(props: { track: PlayerTrack; className?: string; iconClass?: string }) {
  const { artist, title, raw } = props.track;
  const t = useT();
  const [isPicking, setPicking] = useState(false);
  const label = t("Поделиться треком");

  const send = async (chatId: string, chat: string) => {
    setPicking(false);
    try {
      await api.sendTrackToChat(chatId, { file_url: raw, title: artist ? `${artist} — ${title}` : title });
      toast.success(t("Трек отправлен: {chat}", { chat }));
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: taps in the sheet bubble here too, and the row must not get them
    <span className="contents" onClick={(event) => event.stopPropagation()}>
      <button
        type="button"
        title={label}
        aria-label={label}
        onClick={() => setPicking(true)}
        className={classes("press grid shrink-0 place-items-center", props.className)}
      >
        <MaskIcon name="share" size={[13, 15]} className={props.iconClass} />
      </button>
      <ChatPickerSheet
        open={isPicking}
        title={label}
        text=""
        onClose={() => setPicking(false)}
        onPick={send}
      />
    </span>
  );
}
