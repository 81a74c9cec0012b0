/*
 * Edits a playlist's name, order, captions and set of tracks as a draft in local state, and sends
 * the draft to the server when the user confirms. The cover is the exception: it is saved at once
 * by its own component. One `Saving` object lives as long as the editor and knows what the server
 * has already accepted. After success the server's version goes to `onDone`; after a failure the
 * editor stays open, with its draft cut down to the tracks that still exist, and can be saved
 * again.
 */
import { Check, GripVertical, Pencil, X } from "lucide-react";
import { useState } from "react";
import { Button, classes, FullScreenLayer, IconButton, Input, Label, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import type { Playlist, Track } from "@/server/api/records";
import { CoverChoice } from "./CoverChoice";
import { type Caption, Saving } from "./Saving";
import { placeAmong } from "./sorting";
import { TrackCaptionDialog } from "./TrackCaptionDialog";
import { useSorting } from "./useSorting";

/**
 * Limits what can be typed; a longer title that comes in through the props isn't cut by it.
 */
const LONGEST_NAME = 60;

interface PlaylistEditorProps {
  playlist: Playlist;
  /**
   * The starting point for the draft and for `Saving`; a later change of this prop reaches
   * neither.
   */
  tracks: readonly Track[];
  /** The playlist's name as it is shown: a default one that stays untouched isn't renamed in any language. */
  title: string;
  /**
   * May be called long before `onDone`, and cancelling the editor doesn't take the new cover back.
   */
  onCover: (cover_url: string | null) => void;
  /**
   * Gets the playlist and tracks as the server returned them after the save, not the local draft.
   */
  onDone: (playlist: Playlist, tracks: readonly Track[]) => void;
  /** `hasSaved`: some of the changes have reached the server before a failure. */
  onCancel: (hasSaved: boolean) => void;
  /** Called when the editor's code couldn't be loaded. */
  onClose: () => void;
}

/**
 * A missing artist becomes empty text. `Saving` compares in the same way, so opening and
 * confirming a caption without a change sends nothing.
 */
const captionOf = ({ title, artist }: Track): Caption => ({ title, artist: artist ?? "" });

export default function PlaylistEditor(props: PlaylistEditorProps) {
  const { playlist, title, onCover, onDone, onCancel } = props;
  const t = useT();
  // Created once through the initializer: a new object on each render would forget which steps are
  // done. It compares names with the shown `title`, so an untouched name causes no rename.
  const [saving] = useState(() => new Saving(playlist, props.tracks, title));
  const [name, setName] = useState(title);
  /** All tracks, with the removed ones at their old places. */
  const [tracks, setTracks] = useState(props.tracks);
  // Removal just hides a track until the save. Its place in `tracks` is kept, so emptying this
  // list brings it back where it was.
  const [removed, setRemoved] = useState<readonly string[]>([]);
  // Edited captions by track id; a track without an entry here keeps its own caption and isn't
  // sent.
  const [captions, setCaptions] = useState<ReadonlyMap<string, Caption>>(new Map());
  // The track whose caption dialog is open, or null.
  const [captioned, setCaptioned] = useState<Track | null>(null);
  const [isBusy, setBusy] = useState(false);
  const shown = tracks.filter(({ id }) => !removed.includes(id));
  // Used both for dragging and for saving, so the order sent to the server has no removed tracks
  // in it.
  const order = shown.map(({ id }) => id);
  // Dragging knows just the visible ids, while `tracks` holds the removed ones too. The new order
  // is therefore merged into the full list; setting it directly would lose what can still be
  // restored.
  const { gripOf, draggedId, shiftOf } = useSorting(order, (ids) => setTracks(placeAmong(tracks, ids)));
  const captionFor = (track: Track) => captions.get(track.id) ?? captionOf(track);

  // The layer calls this too, not just the disabled button, hence the check. Leaving in the middle
  // of a save would report `hasSaved` before its outcome is known.
  const cancel = () => {
    if (!isBusy) onCancel(saving.hasSaved);
  };
  const savePlaylistEdits = async () => {
    // The trimmed name is what gets compared and sent: "Mix " typed over "Mix" is no rename.
    const wanted = name.trim();
    if (!wanted) {
      toast.error(t("Название пустое"));
      return;
    }
    // Locks cancelling, a second save and the row buttons while the requests run one after
    // another.
    setBusy(true);
    try {
      // Each try passes the whole draft, and `Saving` skips what is done. If tracks A and B are to
      // be removed and B fails, the next try removes B alone.
      const saved = await saving.save({ name: wanted, removed, captions, order });
      toast.success(t("Плейлист сохранён"));
      onDone(saved.playlist, saved.tracks);
    } catch (error) {
      toastFailure(error, "Не получилось");
      // tracks that are gone on the server can't be put back any more
      setTracks((last) => last.filter(({ id }) => saving.has(id)));
      // Keeps the count on the restore button true: with A gone and B still there, it offers one
      // track. `has` is an arrow function field, so it can be passed without its object.
      setRemoved((last) => last.filter(saving.has));
      // Cleared on failure alone, to allow another try; after success the controls stay locked
      // while the parent takes over.
      setBusy(false);
    }
  };

  return (
    <FullScreenLayer label={t("Редактирование")} onCancel={cancel} className="pt-(--sat)">
      <header className="flex min-h-14 shrink-0 items-center gap-2 px-3">
        <IconButton label={t("Отмена")} disabled={isBusy} onClick={cancel}>
          <X size={22} />
        </IconButton>
        <h1 className="min-w-0 flex-1 truncate text-title font-semibold">{t("Редактирование")}</h1>
        <Button size="small" disabled={isBusy} onClick={savePlaylistEdits}>
          {isBusy ? <Spinner /> : <Check aria-hidden size={16} />}
          {t("Готово")}
        </Button>
      </header>
      <main data-scroll className="min-h-0 flex-1 overflow-y-auto overscroll-contain">
        <div className="mx-auto grid max-w-[40rem] gap-5 px-4 pt-2 pb-[calc(var(--sab)+24px)]">
          <CoverChoice playlist={playlist} onCover={onCover} />
          <Label className="grid gap-1.5 text-muted-foreground">
            {t("Название плейлиста")}
            <Input
              value={name}
              maxLength={LONGEST_NAME}
              onChange={(event) => setName(event.target.value)}
              autoComplete="off"
              className="select-text"
            />
          </Label>
          <section className="grid gap-2">
            <p className="px-1 text-small text-muted-foreground">
              {shown.length > 0
                ? t("Перетащите за ручку слева, чтобы поменять порядок. Тап по треку — изменить подпись.")
                : t("В плейлисте нет треков.")}
            </p>
            {shown.length > 0 && (
              <ul className="plate divided relative">
                {shown.map((track) => {
                  // Shows the edited caption if there is one, so a change is visible before it is
                  // saved.
                  const { title: caption, artist } = captionFor(track);
                  const isDragged = track.id === draggedId;
                  // How far this row moves aside for the dragged one, in pixels; 0 leaves it
                  // without a transform.
                  const shift = shiftOf(track.id);
                  return (
                    <li
                      key={track.id}
                      data-row={track.id}
                      // the dragged one follows the pointer by itself
                      style={isDragged || shift === 0 ? undefined : { transform: `translateY(${shift}px)` }}
                      className={classes(
                        "relative flex items-center bg-card pr-2 first:rounded-t-card last:rounded-b-card",
                        isDragged && "lift-2 z-10 rounded-input outline-2 outline-primary",
                        draggedId && !isDragged && "transition-transform duration-quick",
                      )}
                    >
                      <button
                        type="button"
                        aria-label={t("Перетащить")}
                        title={t("Перетащить")}
                        disabled={isBusy}
                        {...gripOf(track.id)}
                        className="grid min-h-14 w-11 shrink-0 cursor-grab touch-none place-items-center text-muted-foreground active:cursor-grabbing"
                      >
                        <GripVertical aria-hidden size={18} />
                      </button>
                      <button
                        type="button"
                        disabled={isBusy}
                        onClick={() => setCaptioned(track)}
                        className="focus-inside grid min-h-14 min-w-0 flex-1 content-center gap-0.5 py-2 text-left"
                      >
                        <span className="truncate text-row">{caption}</span>
                        {artist && (
                          <span className="truncate text-small text-muted-foreground">{artist}</span>
                        )}
                      </button>
                      <IconButton
                        label={t("Изменить подпись")}
                        disabled={isBusy}
                        onClick={() => setCaptioned(track)}
                        className="size-9"
                      >
                        <Pencil size={16} />
                      </IconButton>
                      <IconButton
                        label={t("Убрать из плейлиста")}
                        disabled={isBusy}
                        onClick={() => setRemoved([...removed, track.id])}
                        className="size-9"
                      >
                        <X size={18} />
                      </IconButton>
                    </li>
                  );
                })}
              </ul>
            )}
            {removed.length > 0 && (
              <Button
                variant="ghost"
                size="small"
                disabled={isBusy}
                onClick={() => setRemoved([])}
                className="justify-self-start"
              >
                {t("Вернуть убранные ({n})", { n: removed.length })}
              </Button>
            )}
          </section>
        </div>
      </main>
      {captioned && (
        <TrackCaptionDialog
          value={captionFor(captioned)}
          onSave={(caption) => {
            // Copies the map, because React skips the update when it is given the same object. A
            // second edit of one track replaces the first.
            setCaptions(new Map(captions).set(captioned.id, caption));
            setCaptioned(null);
          }}
          onClose={() => setCaptioned(null)}
        />
      )}
    </FullScreenLayer>
  );
}
