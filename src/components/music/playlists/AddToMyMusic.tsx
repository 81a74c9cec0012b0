import { Check, Plus } from "lucide-react";
import { useState } from "react";
import { classes, IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";

interface AddToMyMusicProps {
  trackId: string;
  /** Of the share link by which the track was found. */
  token?: string;
  isAdded: boolean;
  onAdded: () => void;
  className?: string;
}

/** Puts a track of somebody else into the user's default playlist. */
export function AddToMyMusic({ trackId, token, isAdded, onAdded, className }: AddToMyMusicProps) {
  const t = useT();
  const [isBusy, setBusy] = useState(false);
  const add = async () => {
    if (isAdded || isBusy) return;
    setBusy(true);
    try {
      const { already } = await api.addTrackFromPublic(trackId, token);
      onAdded();
      toast.success(t(already ? "Уже есть в «Моей музыке»" : "Добавлено в «Мою музыку»"));
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
    setBusy(false);
  };
  const Sign = isAdded ? Check : Plus;
  return (
    <IconButton
      label={t(isAdded ? "Добавлено в «Мою музыку»" : "В «Мою музыку»")}
      onClick={add}
      className={classes("size-9", className)}
    >
      <Sign size={17} />
    </IconButton>
  );
}
