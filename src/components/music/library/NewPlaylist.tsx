import { type FormEvent, useState } from "react";
import { Button, Input, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Playlist } from "@/server/api/records";
import { putPlaylist } from "@/stores/music";

const LONGEST_NAME = 60;

export function NewPlaylist({ onCreated }: { onCreated: (playlist: Playlist) => void }) {
  const t = useT();
  const [name, setName] = useState("");
  const [isBusy, setBusy] = useState(false);
  const isHere = useIsHere();
  const create = async (event: FormEvent) => {
    event.preventDefault();
    const wanted = name.trim();
    if (!wanted || isBusy) return;
    setBusy(true);
    try {
      const playlist = (await api.createPlaylist(wanted)) as Playlist;
      putPlaylist(playlist);
      if (isHere.current) onCreated(playlist);
    } catch (error) {
      toastFailure(error, "Не получилось");
      setBusy(false);
    }
  };
  return (
    <form onSubmit={create} className="flex flex-wrap gap-2">
      <Input
        autoFocus
        value={name}
        onChange={(event) => setName(event.target.value)}
        maxLength={LONGEST_NAME}
        placeholder={t("Название плейлиста")}
        aria-label={t("Название плейлиста")}
        autoComplete="off"
        enterKeyHint="done"
        className="w-auto min-w-0 flex-[1_1_9rem]"
      />
      <Button type="submit" busy={isBusy} disabled={!name.trim()}>
        {t("Создать")}
      </Button>
    </form>
  );
}
