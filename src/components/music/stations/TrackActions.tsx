/*
 * Draws the small buttons beside a track: add it, report it and, for admins, take it down
 * everywhere. Adding and reporting are passed to the parent through callbacks, while the takedown
 * is done here, from the question to the message about its outcome.
 */
import { Ban, Flag } from "lucide-react";
import { askConfirm, IconButton } from "@/components/kit";
import { AddToMyMusic } from "@/components/music/playlists";
import { translateInContext, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Track } from "@/server/api/records";
import { useOwnProfile } from "@/stores/profile";

interface TrackActionsProps {
  track: Track;
  isOwnStation: boolean;
  isAdded: boolean;
  onAdded: () => void;
  onReport: () => void;
}

export function TrackActions({ track, isOwnStation, isAdded, onAdded, onReport }: TrackActionsProps) {
  const t = useT();
  // A profile that isn't there gives undefined, so the button stays hidden until the flag is
  // really true.
  const isAdmin = useOwnProfile()?.is_admin === true;
  const { id, title } = track;
  const takeDown = async () => {
    const question = t(
      "Снять «{name}» везде — из всех плейлистов, эфиров и сообщений? Это для жалоб правообладателей, вернуть нельзя.",
      { name: title },
    );
    // The takedown can't be undone, so nothing is sent without a yes.
    if (!(await askConfirm(question, { ok: translateInContext("music", "Снять") }))) return;
    try {
      // Counts the answer leaves out are told as 0; the short names match the placeholders in the
      // message.
      const { tracks: p = 0, messages: m = 0 } = await api.takedownTrack(id);
      toast.success(t("Снято: плейлистов {p}, сообщений {m}", { p, m }));
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
  };
  return (
    <span className="flex shrink-0">
      <AddToMyMusic trackId={id} isAdded={isAdded} onAdded={onAdded} />
      {!isOwnStation && (
        <IconButton label={t("Пожаловаться на трек")} onClick={onReport} className="size-9">
          <Flag size={16} />
        </IconButton>
      )}
      {isAdmin && (
        <IconButton label={t("Снять трек везде")} onClick={takeDown} className="size-9 text-destructive">
          <Ban size={16} />
        </IconButton>
      )}
    </span>
  );
}
