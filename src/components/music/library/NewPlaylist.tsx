/*
 * Asks for a name and makes a playlist of it. A submit sends the trimmed name to the server, puts
 * the record that comes back into the music store and then hands it to the parent. The button is
 * busy for as long as the request runs.
 */
import { type FormEvent, useState } from "react";
import { Button, Input, useBusy, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { Playlist } from "@/server/api/records";
import { putPlaylist } from "@/stores/music";

const LONGEST_NAME = 60;

export function NewPlaylist({ onCreated }: { onCreated: (playlist: Playlist) => void }) {
  const t = useT();
  const [name, setName] = useState("");
  const [isBusy, run] = useBusy();
  const isHere = useIsHere();
  const create = (event: FormEvent) => {
    event.preventDefault();
    // "  Jazz " is sent as "Jazz"; a name of spaces alone becomes "" and ends here without a
    // request.
    const wanted = name.trim();
    if (!wanted) return;
    void run(async () => {
      const playlist = (await api.createPlaylist(wanted)) as Playlist;
      // Comes before the check below, so the store has the playlist even if the form has gone
      // meanwhile.
      putPlaylist(playlist);
      if (isHere.current) onCreated(playlist);
    });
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
      <Button type="submit" busy={isBusy} disabled={!name.trim()} className="min-h-10 py-1">
        {t("Создать")}
      </Button>
    </form>
  );
}
