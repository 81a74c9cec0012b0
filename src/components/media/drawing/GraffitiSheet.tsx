/*
 * Lets the user pick one of their own drawings or make a new one, which is saved as a sticker and
 * picked at once. The list and the editor are separate layers: the editor opens over the list, or
 * alone when the sheet is asked to begin with drawing. Both ways end in onPick, and closing the
 * sheet afterwards is left to the caller.
 */
import { Brush } from "lucide-react";
import { useEffect, useState } from "react";
import { classes, Sheet, Spinner } from "@/components/kit";
import { StickerView } from "@/components/stickers/animated";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Sticker } from "@/server/api/records";
import { forgetStickerPacks, invalidateStickerIndex } from "@/stores/stickers";
import { CHECKERBOARD } from "./checkerboard";
import { GraffitiEditor } from "./GraffitiEditor";

interface GraffitiSheetProps {
  /**
   * Gets a drawing from the list as well as one just saved.
   */
  onPick: (sticker: Sticker) => void;
  onClose: () => void;
  /** Begins with a new drawing and shows no list. */
  draw?: boolean;
}

export default function GraffitiSheet({ onPick, onClose, draw = false }: GraffitiSheetProps) {
  // The prop only gives the first value; afterwards the buttons decide.
  const [isDrawing, setDrawing] = useState(draw);
  const [isSaving, setSaving] = useState(false);

  // The caches are cleared before the pick, so whatever the caller does next already finds them
  // stale.
  const save = async (image: File) => {
    setSaving(true);
    try {
      const sticker = await api.saveGraffiti(image);
      // so that the picker, and the suggestions while typing, load the new drawing
      forgetStickerPacks(sticker.pack);
      invalidateStickerIndex();
      // stays busy: the caller closes the sheet
      onPick(sticker);
    } catch (error) {
      // Only a failure ends the busy state. The editor was never unmounted, so the drawing is
      // still there for another try.
      setSaving(false);
      toastFailure(error, "Не удалось сохранить граффити");
    }
  };
  return (
    <>
      {!draw && <OwnGraffiti onPick={onPick} onClose={onClose} onDraw={() => setDrawing(true)} />}
      {isDrawing && (
        <GraffitiEditor
          busy={isSaving}
          onDone={(image) => void save(image)}
          onCancel={() => (draw ? onClose() : setDrawing(false))}
        />
      )}
    </>
  );
}

const TILE = "press focus-inside grid aspect-square place-items-center overflow-hidden rounded-[14px]";

/**
 * The list is fetched once, when it mounts, and stays mounted behind the editor, so cancelling a
 * drawing leads back to it without a new request.
 */
function OwnGraffiti(props: { onPick: (sticker: Sticker) => void; onClose: () => void; onDraw: () => void }) {
  const t = useT();
  // Null while loading, which shows the spinner; an empty list shows the hint instead.
  const [own, setOwn] = useState<Sticker[] | null>(null);
  useEffect(() => {
    // A reply that comes after the sheet has closed is dropped.
    let isWanted = true;
    // The failure is caught before the result is stored, so a failed request counts as an empty
    // list: the spinner goes and drawing remains possible.
    api
      .myGraffiti()
      .catch((): Sticker[] => [])
      .then((stickers) => isWanted && setOwn(stickers));
    return () => {
      isWanted = false;
    };
  }, []);
  return (
    <Sheet
      title={t("Граффити")}
      icon={Brush}
      onClose={props.onClose}
      scrimClassName="z-viewer bg-black/60"
      className="z-viewer [--sheet-most:75dvh] wide:max-w-[440px]"
    >
      {/* four in a row, fewer when the text is too large for that */}
      <div className="grid grid-cols-[repeat(auto-fill,minmax(max(4.5rem,25%-6px),1fr))] gap-2">
        <button
          type="button"
          onClick={props.onDraw}
          className={classes(
            TILE,
            "content-center gap-1.5 border-2 border-dashed border-primary text-primary",
          )}
        >
          <Brush size={22} aria-hidden />
          <span className="text-tiny font-medium">{t("Нарисовать")}</span>
        </button>
        {own?.map((sticker) => (
          <button
            key={sticker.id}
            type="button"
            aria-label={t("Граффити")}
            onClick={() => props.onPick(sticker)}
            className={classes(TILE, CHECKERBOARD)}
          >
            <StickerView url={sticker.file_url} alt="" className="size-full p-1.5" />
          </button>
        ))}
      </div>
      {!own && <Spinner className="mx-auto text-primary" />}
      {own?.length === 0 && (
        <p className="px-4 pb-2 text-center text-small text-balance text-muted-foreground">
          {t("Здесь появятся ваши рисунки — их можно будет отправить снова.")}
        </p>
      )}
    </Sheet>
  );
}
