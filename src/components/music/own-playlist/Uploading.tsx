/*
 * Gathers music files from a chooser, a folder, a drop or the phone's own picker and hands them to
 * the upload queue for one playlist. In a browser the buttons click hidden inputs, whose change
 * events lead to `enqueueFiles`, as does a drop. With the phone plugin, `pickAndUploadNative` does
 * both picking and queueing, so that path skips `enqueueFiles`.
 */
import { FolderUp, Upload } from "lucide-react";
import { type DragEvent, useRef, useState } from "react";
import { Button, classes } from "@/components/kit";
import { takeFiles } from "@/platform/files";
import { isPhoneApp, phonePlugin } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { enqueueTrackFiles, pickAndUploadNative } from "@/stores/music";
import { collectDroppedFiles, sortChosen } from "./dropped";
import { UploadProgressPanel } from "./UploadProgressPanel";

const TYPES = "audio/*,.mp3,.m4a,.aac,.flac,.wav,.ogg,.opus";

/**
 * In the phone app the folder button depends on the plugin instead, and the hint about dragging is
 * left out.
 */
const canChooseFolders = (): boolean => "webkitdirectory" in HTMLInputElement.prototype && !isPhoneApp();

/** The ways by which music files get into a playlist, and how far they are. */
export function Uploading({ playlistId }: { playlistId: string }) {
  const t = useT();
  const files = useRef<HTMLInputElement>(null);
  const folder = useRef<HTMLInputElement>(null);
  const [isOver, setOver] = useState(false);
  const withFolders = canChooseFolders();
  const noneText = t("Музыки не нашлось — поддерживаются MP3, M4A, FLAC, WAV, OGG, OPUS");

  // Choosing nothing is silent. Otherwise the number accepted decides the message: 0 of 10 is an
  // error, 7 of 10 tells that the rest was skipped, and 10 of 10 says nothing, as the panel shows
  // the progress.
  const enqueueFiles = (chosen: readonly File[]) => {
    const all = chosen.length;
    if (all === 0) return;
    const n = enqueueTrackFiles(chosen, playlistId);
    if (n === 0) toast.error(noneText);
    else if (n < all) toast(t("Музыки — {n} из {all}, остальное пропущено", { n, all }));
  };
  const pickTracks = async (isFolder: boolean) => {
    if (!phonePlugin("MusicUpload")) {
      // This click comes before any await, because browsers open a file chooser only in answer to
      // a user's action.
      (isFolder ? folder : files).current?.click();
      return;
    }
    try {
      if ((await pickAndUploadNative(playlistId, isFolder)) === 0) toast.error(noneText);
    } catch (error) {
      // Something thrown that isn't an `Error`, or one with an empty message, falls back to the
      // general text.
      const reason = error instanceof Error ? error.message : "";
      toast.error(t(reason || "Не удалось открыть выбор файлов"));
    }
  };
  const drop = async (event: DragEvent) => {
    // Without this the browser would open the dropped file in place of the app.
    event.preventDefault();
    setOver(false);
    // The collecting starts before anything is awaited in this handler, while the drop's data can
    // still be read.
    enqueueFiles(await collectDroppedFiles(event.dataTransfer));
  };

  return (
    <section className="grid gap-3">
      <input
        ref={files}
        type="file"
        multiple
        accept={TYPES}
        hidden
        onChange={(event) => enqueueFiles(takeFiles(event))}
      />
      <input
        ref={folder}
        type="file"
        multiple
        hidden
        {...{ webkitdirectory: "" }}
        onChange={(event) => enqueueFiles(sortChosen(takeFiles(event)))}
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the buttons in it do the same without a pointer */}
      <div
        onDragOver={(event) => {
          // An element accepts drops only if its dragover is cancelled; otherwise `onDrop` would
          // not fire.
          event.preventDefault();
          event.dataTransfer.dropEffect = "copy";
          setOver(true);
        }}
        onDragLeave={(event) => {
          // also fires between the parts of the zone
          if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setOver(false);
        }}
        onDrop={drop}
        className={classes(
          "grid gap-2 rounded-card border-2 border-dashed border-border p-3 text-center transition-colors",
          isOver && "border-primary bg-accent-soft",
        )}
      >
        <div className="flex flex-wrap gap-2">
          <Button
            variant="secondary"
            onClick={() => pickTracks(false)}
            className="min-w-0 flex-[1_1_9rem] px-3"
          >
            <Upload aria-hidden size={17} />
            {t("Загрузить свои треки")}
          </Button>
          {(withFolders || phonePlugin("MusicUpload")) && (
            <Button variant="secondary" onClick={() => pickTracks(true)} className="px-4">
              <FolderUp aria-hidden size={17} />
              {t("Папку")}
            </Button>
          )}
        </div>
        {withFolders && (
          <p className="text-small text-muted-foreground">{t("Можно перетащить сюда файлы или папки.")}</p>
        )}
      </div>
      <UploadProgressPanel />
    </section>
  );
}
