/*
 * Lets the user tick tracks and put them into one of their playlists or into a new one. The list
 * comes from the server once, when the sheet opens, and playlists created here are kept beside it.
 * Choosing a row and submitting the form both pass through `run`, which lets work start only when
 * nothing else runs and some track is ticked, and both end in `add`, which closes the sheet on
 * success. TrackChoice holds no state: it reports the changed set of left-out keys to the picker.
 */
import { type FormEvent, useEffect, useState } from "react";
import { Button, Input, Sheet, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Playlist } from "@/server/api/records";
import { addToPlaylist, type PlaylistPickItem, playlistDisplayName } from "@/stores/music";
import { PlaylistCover } from "./PlaylistCover";

/**
 * `key` tells the tracks apart, in the ticks as well as in React's lists, so it has to be unique
 * among them.
 */
interface PlaylistPickerProps {
  tracks: readonly PlaylistPickItem[];
  onClose: () => void;
}

export default function PlaylistPicker({ tracks, onClose }: PlaylistPickerProps) {
  const t = useT();
  const loaded = useOwnPlaylists();
  // Kept apart from `loaded`, so that a list arriving after the creation doesn't wipe the new
  // playlist out.
  const [created, setCreated] = useState<readonly Playlist[]>([]);
  // The server's list may already contain a playlist created here; its copy is then dropped, or it
  // would be listed twice under the same key.
  const isNew = ({ id }: Playlist) => !loaded?.some((known) => known.id === id);
  const playlists = [...(loaded ?? []), ...created.filter(isNew)];
  // Holds what is left out rather than what is chosen, so the empty set means that every track
  // goes in.
  const [left, setLeft] = useState<ReadonlySet<string>>(new Set());
  const [isBusy, runBusy] = useBusy();
  const [name, setName] = useState("");
  const selected = tracks.filter(({ key }) => !left.has(key));
  // False also when no track is ticked: the rows and the create button are disabled then, too.
  const isIdle = !isBusy && selected.length > 0;

  // Checks again what the disabled buttons show, for calls that reach it another way.
  const run = async (work: () => Promise<void>) => {
    if (isIdle) await runBusy(work);
  };
  // A falsy answer keeps the sheet open with its selection, so that the user can try again or
  // choose another playlist.
  const add = async (playlist: { id?: string; name?: string }) => {
    if (await addToPlaylist(selected, playlist)) onClose();
  };
  const create = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    // " Лес " becomes "Лес"; a name of nothing but spaces ends here.
    const wanted = name.trim();
    if (!wanted) return;
    void run(async () => {
      let playlist: Partial<Playlist>;
      // Only the creation is caught here. When it fails, the typed name stays in the field and no
      // track is added.
      try {
        playlist = await api.createPlaylist(wanted);
      } catch (error) {
        toastFailure(error, "Не получилось");
        return;
      }
      // Emptied as soon as the playlist exists: if adding fails, submitting again can't create a
      // second one of the same name.
      setName("");
      // listed at once: it exists even if adding the tracks fails
      if (playlist.id) setCreated((known) => [...known, { name: wanted, ...playlist } as Playlist]);
      // Works with the selection of the render in which the form was submitted; ticks changed
      // during the creation don't count.
      await add(playlist);
    });
  };

  return (
    <Sheet title={t("В плейлист")} onClose={onClose} className="flex flex-col overflow-hidden">
      {tracks.length > 1 ? (
        <TrackChoice tracks={tracks} left={left} onChange={setLeft} />
      ) : (
        <p className="truncate text-row text-muted-foreground">{tracks[0]?.title}</p>
      )}
      <ul className="focus-inside -mx-2 min-h-14 overflow-y-auto overscroll-contain">
        {loaded === null && (
          <li role="status" className="p-4 text-center text-row text-muted-foreground">
            {t("Загрузка…")}
          </li>
        )}
        {playlists.map((playlist) => (
          <li key={playlist.id}>
            <button
              type="button"
              disabled={!isIdle}
              onClick={() => void run(() => add({ id: playlist.id, name: playlistDisplayName(playlist) }))}
              className="press flex min-h-13 w-full items-center gap-3 rounded-[14px] px-2 py-1.5 text-left hover:bg-surface-3 disabled:opacity-50"
            >
              <PlaylistCover
                url={playlist.cover_url}
                isDefault={playlist.is_default}
                className="size-10 rounded-[12px] text-primary"
              />
              <span className="min-w-0 flex-1 truncate text-row font-medium">
                {playlistDisplayName(playlist)}
              </span>
              <span className="figures text-small text-muted-foreground">{playlist.tracks_count ?? 0}</span>
            </button>
          </li>
        ))}
      </ul>
      <form onSubmit={create} className="flex shrink-0 items-center gap-2">
        <Input
          value={name}
          onChange={(event) => setName(event.target.value)}
          placeholder={t("Новый плейлист")}
          aria-label={t("Новый плейлист")}
          autoComplete="off"
          enterKeyHint="done"
        />
        <Button type="submit" disabled={!isIdle || !name.trim()} className="min-h-10 py-1">
          {t("Создать")}
        </Button>
      </form>
    </Sheet>
  );
}

/** null while they load. */
function useOwnPlaylists(): readonly Playlist[] | null {
  const [playlists, setPlaylists] = useState<readonly Playlist[] | null>(null);
  useEffect(() => {
    // An answer that comes after the sheet has closed is dropped, and so is the toast about a
    // failure.
    let isWanted = true;
    api.listPlaylists().then(
      (loaded) => isWanted && setPlaylists(loaded),
      (error) => {
        if (!isWanted) return;
        // Empty instead of null ends the loading row; a new playlist can still be created.
        setPlaylists([]);
        toastFailure(error, "Не удалось загрузить плейлисты");
      },
    );
    return () => {
      isWanted = false;
    };
  }, []);
  return playlists;
}

interface TrackChoiceProps {
  tracks: readonly PlaylistPickItem[];
  /** Keys of the tracks that aren't added. */
  left: ReadonlySet<string>;
  onChange: (left: ReadonlySet<string>) => void;
}

function TrackChoice({ tracks, left, onChange }: TrackChoiceProps) {
  const t = useT();
  const m = tracks.length;
  // Right only while `left` holds nothing but keys of these tracks: of 3 tracks with 1 left out, 2
  // are chosen. Picking.tsx gives other tracks a new picker, which begins with an empty set.
  const n = m - left.size;
  const toggle = (key: string) => {
    // A copy, as React skips the render when it is handed the same set again.
    const changed = new Set(left);
    // `delete` returns false for a key that wasn't there, which makes this a toggle: a left-out
    // track comes back, a chosen one is left out.
    if (!changed.delete(key)) changed.add(key);
    onChange(changed);
  };
  return (
    <>
      <div className="flex shrink-0 items-center justify-between gap-3">
        <p aria-live="polite" className="figures text-small text-muted-foreground">
          {n > 0 ? t("Выбрано: {n} из {m} — выберите плейлист", { n, m }) : t("Отметьте треки")}
        </p>
        <Button
          variant="ghost"
          size="small"
          onClick={() => onChange(new Set(n === m ? tracks.map(({ key }) => key) : []))}
        >
          {t(n === m ? "Снять все" : "Выбрать все")}
        </Button>
      </div>
      <fieldset
        aria-label={t("Треки")}
        className="focus-inside -mx-2 max-h-[30dvh] shrink-0 overflow-y-auto overscroll-contain"
      >
        {tracks.map(({ key, title }) => (
          <label
            key={key}
            className="flex min-h-11 cursor-pointer items-center gap-3 rounded-[14px] px-3 hover:bg-surface-3"
          >
            <input
              type="checkbox"
              checked={!left.has(key)}
              onChange={() => toggle(key)}
              className="size-5 shrink-0 accent-primary"
            />
            <span className={left.has(key) ? "truncate text-row opacity-50" : "truncate text-row"}>
              {title}
            </span>
          </label>
        ))}
      </fieldset>
    </>
  );
}
