/*
 * Lets the user pick one track from the playlists and sends it to the chat. The outer component
 * ties the picker to the window: a pick closes the sheet, then sends the track. The picker asks
 * the server once, when it appears, and every search afterwards filters the list already held.
 * Loading, failure, an empty library and a search without matches each get their own message in
 * place of the list.
 */
import { Music } from "lucide-react";
import { useEffect, useState } from "react";
import type { OverlayProps } from "@/components/conversation/state";
import { SearchField, Sheet, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { Track } from "@/server/api/records";
import { formatTime } from "@/stores/player";
import { sendTrackFromLibrary } from "../sending";

/** Translated, unlike the playlists that the user has named. */
const OWN_PLAYLIST = "Моя музыка";

export default function MyMusic({ state, onClose }: OverlayProps<"my-music">) {
  return (
    <MyMusicPicker
      onClose={onClose}
      onPick={(track) => {
        onClose();
        sendTrackFromLibrary(state, track);
      }}
    />
  );
}

/** Every track of the user's playlists, to be sent to the chat. */
function MyMusicPicker({ onPick, onClose }: { onPick: (track: Track) => void; onClose: () => void }) {
  const t = useT();
  // Null means not loaded yet, while an empty array means loaded without a single track; the
  // spinner and the notes below depend on the difference.
  const [tracks, setTracks] = useState<readonly Track[] | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const [search, setSearch] = useState("");
  useEffect(() => {
    // Cleared when the sheet goes away, so that an answer arriving later, good or bad, no longer
    // sets any state.
    let isWanted = true;
    api.listAllTracks().then(
      (all) => isWanted && setTracks(all),
      () => isWanted && setFailed(true),
    );
    return () => {
      isWanted = false;
    };
  }, []);

  // Case and outer spaces don't count: " Abba " looks for "abba". An empty search becomes "",
  // which every string includes, so it hides no track that has a title or an artist.
  const wanted = search.trim().toLowerCase();
  const found = tracks?.filter(({ title, artist }) =>
    [title, artist].some((text) => text?.toLowerCase().includes(wanted)),
  );
  // The order matters. After a failure the tracks are still null, so that is asked first; an empty
  // library also leaves nothing found, so it must be ruled out before the search is blamed.
  const note = hasFailed
    ? "Не удалось загрузить музыку"
    : tracks?.length === 0
      ? "В плейлистах пока пусто — добавляйте музыку из сообщений через «В плейлист»."
      : found?.length === 0 && "Ничего не нашлось";
  // Parts that are missing fall out together with their separator, as does a duration of 0: with
  // neither artist nor duration, only the playlist's name remains.
  const describe = ({ artist, duration, playlist_name: playlist }: Track) =>
    [artist, duration && formatTime(duration), playlist === OWN_PLAYLIST ? t(playlist) : playlist]
      .filter(Boolean)
      .join(" · ");
  return (
    <Sheet
      title={t("Из моей музыки")}
      onClose={onClose}
      className="grid-rows-[auto_auto_minmax(0,1fr)] gap-3 overflow-hidden pb-0 wide:pb-0"
      style={{ height: "min(75dvh, 40rem)" }}
    >
      <SearchField
        autoFocus
        value={search}
        onValueChange={setSearch}
        placeholder={t("Поиск по названию или исполнителю")}
        aria-label={t("Поиск по названию или исполнителю")}
      />
      <div className="-mx-2 overflow-y-auto overscroll-contain pb-[calc(var(--sab)+12px)]">
        {!tracks && !hasFailed && (
          <p role="status" className="flex items-center justify-center gap-2 p-6 text-muted-foreground">
            <Spinner /> {t("Загрузка…")}
          </p>
        )}
        {note && <p className="p-6 text-center text-balance text-muted-foreground">{t(note)}</p>}
        <ul className="focus-inside">
          {found?.map((track) => (
            <li key={track.id}>
              <button
                type="button"
                onClick={() => onPick(track)}
                className="press flex w-full items-center gap-3 rounded-[14px] px-2 py-2 text-left hover:bg-surface-3"
              >
                <span className="grid size-10 shrink-0 place-items-center rounded-[12px] bg-accent-soft text-primary">
                  <Music size={20} />
                </span>
                <span className="min-w-0">
                  <span className="block truncate text-row font-semibold">{track.title}</span>
                  <span className="figures block truncate text-small text-muted-foreground">
                    {describe(track)}
                  </span>
                </span>
              </button>
            </li>
          ))}
        </ul>
      </div>
    </Sheet>
  );
}
