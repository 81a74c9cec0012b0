/*
 * Shows a playlist's cover and lets the user replace or remove it. A picked file goes to the
 * cropper first, and the cropped result is sent to the server. Removal takes the same path without
 * a file. The address in the server's reply then updates both the local state and the parent, so
 * nothing here waits for the surrounding editor to be saved.
 */
import { ImagePlus } from "lucide-react";
import { useRef, useState } from "react";
import { Button, Spinner, useBusy } from "@/components/kit";
import { ImageCropper } from "@/components/media/cropper";
import { PlaylistCover } from "@/components/music/playlists";
import { takeFiles } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { Playlist } from "@/server/api/records";

const COVER_PX = 600;

interface CoverChoiceProps {
  playlist: Playlist;
  /**
   * Called after the server has answered, with null when the playlist has no cover left.
   */
  onCover: (cover_url: string | null) => void;
}

/** The playlist's cover. A change of it is saved at once. */
export function CoverChoice({ playlist: { id, cover_url, is_default }, onCover }: CoverChoiceProps) {
  const t = useT();
  const chooser = useRef<HTMLInputElement>(null);
  // Seeded from the prop once; from then on the server's replies set it. A missing address is kept
  // as null.
  const [url, setUrl] = useState(cover_url || null);
  const [isBusy, run] = useBusy();
  // The file that waits to be cropped; the cropper is mounted while this is set.
  const [chosen, setChosen] = useState<File | null>(null);
  const choose = () => chooser.current?.click();
  // Called without a file, it removes the cover. The cropper is closed before the request starts,
  // so a failed upload means picking the file again.
  const change = (file?: File) => {
    setChosen(null);
    return run(async () => {
      // If the request fails, the two lines below don't run, and the old cover stays in place here
      // and in the parent.
      const changed = (await api.setPlaylistCover(id, file)).cover_url || null;
      setUrl(changed);
      onCover(changed);
    }, "Не удалось сменить обложку");
  };
  return (
    <div className="flex items-center gap-4">
      <input
        ref={chooser}
        type="file"
        accept="image/*"
        hidden
        onChange={(event) => setChosen(takeFiles(event)[0] ?? null)}
      />
      <button
        type="button"
        aria-label={t("Сменить обложку")}
        disabled={isBusy}
        onClick={choose}
        className="press relative shrink-0 rounded-card"
      >
        <PlaylistCover url={url} isDefault={is_default} className="size-28 rounded-card text-primary" />
        <span className="absolute right-1.5 bottom-1.5 grid size-9 place-items-center rounded-pill bg-black/55 text-white">
          {isBusy ? <Spinner /> : <ImagePlus aria-hidden size={18} />}
        </span>
      </button>
      <div className="grid justify-items-start gap-1">
        <Button variant="ghost" size="small" disabled={isBusy} onClick={choose}>
          {t(url ? "Сменить обложку" : "Выбрать обложку")}
        </Button>
        {url && (
          <Button
            variant="ghost"
            size="small"
            disabled={isBusy}
            onClick={() => change()}
            className="text-destructive"
          >
            {t("Убрать обложку")}
          </Button>
        )}
      </div>
      {chosen && (
        <ImageCropper
          file={chosen}
          aspect={1}
          outWidth={COVER_PX}
          onCancel={() => setChosen(null)}
          onDone={(file) => void change(file)}
        />
      )}
    </div>
  );
}
