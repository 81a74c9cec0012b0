import { Check, Plus } from "lucide-react";
import { classes, IconButton, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";

interface Adding {
  trackId: string;
  /** The token of the share link through which the track was found. */
  token?: string;
  isAdded: boolean;
  onAdded: () => void;
}

/** Gives the function that adds somebody else's track to the user's default playlist, once. */
export function useAddToMyMusic({ trackId, token, isAdded, onAdded }: Adding): () => Promise<void> {
  const t = useT();
  const [, run] = useBusy();
  return async () => {
    if (isAdded) return;
    await run(async () => {
      const { already } = await api.addTrackFromPublic(trackId, token);
      onAdded();
      toast.success(t(already ? "Уже есть в «Моей музыке»" : "Добавлено в «Мою музыку»"));
    });
  };
}

export function AddToMyMusic({ className, ...adding }: Adding & { className?: string }) {
  const t = useT();
  const add = useAddToMyMusic(adding);
  const Sign = adding.isAdded ? Check : Plus;
  return (
    <IconButton
      label={t(adding.isAdded ? "Добавлено в «Мою музыку»" : "В «Мою музыку»")}
      onClick={add}
      className={classes("size-9", className)}
    >
      <Sign size={17} />
    </IconButton>
  );
}
