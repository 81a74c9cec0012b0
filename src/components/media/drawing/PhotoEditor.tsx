/*
 * Lets the user paint on, crop, turn and mirror one picture, then hands a file back through
 * onDone. The file is decoded into an EditedPhoto, which is changed in place, outside React's
 * sight. For that reason an edit has two halves: change the photo, then raise a counter, so that
 * the component renders and a layout effect paints the canvas again. Crop mode lies on top as
 * separate state and touches the photo only when it is applied. Three coordinate systems meet
 * here: the photo's own pixels, CSS pixels on the stage, and shares from 0 to 1 that link the two.
 */
import { Check, RotateCcw, Undo2 } from "lucide-react";
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { classes, FullScreenLayer, IconButton, MaskIcon, Spinner, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { CropFrame } from "./CropFrame";
import { largestIn, type Rectangle } from "./cropping";
import { EditedPhoto } from "./EditedPhoto";
import { type BrushSize, PhotoTools, RatioChoice } from "./PhotoTools";
import { useBrush } from "./useBrush";
import { useStrokes } from "./useStrokes";

export interface PhotoEditorProps {
  file: File;
  onCancel: () => void;
  onDone: (file: File) => void;
}

const STAGE_MARGIN = 8;
/**
 * Caps the canvas pixels per CSS pixel. On a screen with a ratio of 3, a picture 400 wide gets 800
 * canvas pixels instead of 1200.
 */
const MAX_DENSITY = 2;

/** In shares of the picture: it stays on the same part when the screen turns. */
interface Cropping {
  /**
   * Shares from 0 to 1, not pixels: x 0.25 with width 0.5 is the middle half at whatever size the
   * photo is shown.
   */
  area: Rectangle;
  ratio: number | null;
}
const WHOLE: Cropping = { area: { x: 0, y: 0, width: 1, height: 1 }, ratio: null };

/**
 * Converts both ways between shares and pixels. Factors of 400 and 200 turn a width and height of
 * 0.5 into 200 and 100; factors of 1/400 and 1/200 turn them back.
 */
function scaleArea({ x, y, width, height }: Rectangle, across: number, down: number): Rectangle {
  return { x: x * across, y: y * down, width: width * across, height: height * down };
}

/** Where the picture stands: as large as the stage allows. */
function placeIn(stage: { width: number; height: number }, photo: EditedPhoto): Rectangle {
  // The tighter side decides, and small photos are enlarged too. A stage of 416 by 616 with a
  // photo of 800 by 600 gives min(0.5, 1), so the picture is 400 by 300 and stands at x 8, y 158.
  const scale = Math.min(
    (stage.width - 2 * STAGE_MARGIN) / photo.width,
    (stage.height - 2 * STAGE_MARGIN) / photo.height,
  );
  // Until the stage has been measured its size is 0, and the margins make the scale negative. The
  // clamp turns that into an empty picture instead of a negative size.
  const width = Math.max(0, Math.floor(photo.width * scale));
  const height = Math.max(0, Math.floor(photo.height * scale));
  return {
    x: Math.round((stage.width - width) / 2),
    y: Math.round((stage.height - height) / 2),
    width,
    height,
  };
}

function usePhoto(file: File, onUnreadable: () => void) {
  const [photo, setPhoto] = useState<EditedPhoto | null>(null);
  const [attempt, setAttempt] = useState(0);
  // The effect can call the newest callback without depending on it. The caller passes a new
  // function on every render, and as a dependency that would decode the file again each time.
  const giveUp = useEffectEvent(onUnreadable);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt reads the file anew
  useEffect(() => {
    // Turned off by the cleanup, so a decode that ends after unmounting, or after a newer attempt
    // began, neither replaces the photo nor reports a failure.
    let isWanted = true;
    createImageBitmap(file)
      .then((bitmap) => {
        if (isWanted) setPhoto(new EditedPhoto(bitmap));
        // Frees the pixels of unwanted bitmaps as well. The EditedPhoto is constructed before this
        // line and can't read the bitmap afterwards.
        bitmap.close();
      })
      .catch(() => isWanted && giveUp());
    return () => {
      isWanted = false;
    };
  }, [file, attempt]);
  // The old photo stays in state until the new one is decoded, so a reload doesn't go back to the
  // loading text.
  return { photo, reload: () => setAttempt(attempt + 1) };
}

export default function PhotoEditor({ file, onCancel, onDone }: PhotoEditorProps) {
  const t = useT();
  const { photo, reload } = usePhoto(file, () => {
    toast.error(t("Не удалось открыть файл"));
    onCancel();
  });
  const brush = useBrush<BrushSize>(9);
  // Null outside crop mode. The header, the footer and the cancel action all switch on it.
  const [cropping, setCropping] = useState<Cropping | null>(null);
  const [isExporting, setExporting] = useState(false);
  // the strokes live outside React: this counts what it must draw anew
  const [, redraw] = useState(0);
  const changed = () => redraw((count) => count + 1);

  const stage = useRef<HTMLDivElement>(null);
  const [stageSize, setStageSize] = useState({ width: 0, height: 0 });
  // The observer also reports once when it starts, which replaces the initial 0 by 0. The stage
  // div is rendered even while the photo loads, so one run on mount is enough.
  useLayoutEffect(() => {
    if (!stage.current) return;
    const observer = new ResizeObserver(([entry]) => entry && setStageSize(entry.contentRect));
    observer.observe(stage.current);
    return () => observer.disconnect();
  }, []);
  const place = photo && placeIn(stageSize, photo);

  const canvas = useRef<HTMLCanvasElement>(null);
  // Does nothing while there is no canvas or photo. A canvas loses its content when its width or
  // height is set, so a new stage size needs a full repaint and not just new styles.
  const paint = () => {
    const pen = canvas.current?.getContext("2d");
    if (pen) photo?.paintOn(pen);
  };
  // after every drawing: whatever changed, the surface shows the photo as it is now
  useLayoutEffect(paint);

  // The way for button actions to change the photo: a direct call on it would leave the canvas and
  // the undo button as they were.
  const edit = (change: (photo: EditedPhoto) => void) => {
    if (!photo) return;
    change(photo);
    changed();
  };
  // Goes back to the file itself, which drops crops, turns and strokes together.
  const reset = () => {
    setCropping(null);
    reload();
  };
  // The shares are applied to the photo's present size, not to the screen. A square in the middle
  // of an 800 by 400 photo is x 0.25, width 0.5, height 1, and so cuts 400 by 400 pixels from x
  // 200.
  const applyCrop = () => {
    if (cropping) edit((own) => own.crop(scaleArea(cropping.area, own.width, own.height)));
    setCropping(null);
  };
  const isHere = useIsHere();
  const finish = async () => {
    if (!photo || isExporting) return;
    // Taken before the wait, so the branches after a failure judge the photo as it was when the
    // export began.
    const { isEdited } = photo;
    // encoded, an animation would stand still
    if (!isEdited && file.type === "image/gif") return onDone(file);
    setExporting(true);
    // A rejection and an empty result are treated alike from here on.
    const result = await photo.encode(file).catch(() => null);
    if (!isHere.current) return; // cancelled meanwhile
    setExporting(false);
    if (result) onDone(result);
    // somebody may have covered a face: the untouched photo must not go out in its place
    else if (isEdited) toast.error(t("Не удалось сохранить"));
    else onCancel();
  };

  const draw = useStrokes(photo, paint, changed, brush.look);
  const density = Math.min(MAX_DENSITY, window.devicePixelRatio);

  return (
    <FullScreenLayer
      label={t("Редактор фото")}
      level="viewer"
      onCancel={() => (cropping ? setCropping(null) : onCancel())}
      className="on-fill bg-black text-white"
    >
      <header className="flex items-center justify-between gap-[12px] px-[12px] pt-[calc(var(--sat)+10px)] pb-2">
        <IconButton
          label={t("Отмена")}
          onClick={() => (cropping ? setCropping(null) : onCancel())}
          className="hover:bg-white/15"
        >
          <MaskIcon name="close" size={22} />
        </IconButton>
        {!cropping && (
          <div className="flex gap-[8px]">
            <IconButton
              label={t("Отменить штрих")}
              disabled={!photo?.strokes.count}
              onClick={() => edit(({ strokes }) => strokes.undo())}
              className="hover:bg-white/15"
            >
              <Undo2 size={21} />
            </IconButton>
            <IconButton label={t("Сбросить всё")} onClick={reset} className="hover:bg-white/15">
              <RotateCcw size={20} />
            </IconButton>
          </div>
        )}
        <IconButton
          variant="primary"
          label={cropping ? t("Применить") : t("Готово")}
          disabled={!photo || isExporting}
          onClick={cropping ? applyCrop : () => void finish()}
        >
          {isExporting ? <Spinner /> : <Check size={22} />}
        </IconButton>
      </header>
      <div ref={stage} className="relative min-h-0 flex-1 touch-none overflow-hidden">
        {!photo && <p className="absolute inset-0 grid place-items-center text-white/70">{t("Загрузка…")}</p>}
        {place && (
          <div
            className="absolute"
            style={{ left: place.x, top: place.y, width: place.width, height: place.height }}
          >
            <canvas
              ref={canvas}
              width={Math.round(place.width * density)}
              height={Math.round(place.height * density)}
              {...draw}
              className={classes(
                "size-full touch-none",
                cropping ? "pointer-events-none" : "cursor-crosshair",
              )}
            />
            {cropping && (
              <CropFrame
                picture={place}
                area={scaleArea(cropping.area, place.width, place.height)}
                ratio={cropping.ratio}
                onChange={(area) =>
                  setCropping({ ...cropping, area: scaleArea(area, 1 / place.width, 1 / place.height) })
                }
              />
            )}
          </div>
        )}
      </div>
      <footer className="px-3 pt-3 pb-[calc(var(--sab)+12px)]">
        {cropping && place ? (
          <RatioChoice
            chosen={cropping.ratio}
            onChoose={(ratio) => {
              // Measured on the displayed picture, because a ratio means nothing in shares: on a
              // picture of 400 by 200, 1:1 gives 200 by 200, which is 0.5 by 1 in shares. A frame
              // dragged earlier is replaced.
              const area = largestIn(place, ratio);
              setCropping({ ratio, area: scaleArea(area, 1 / place.width, 1 / place.height) });
            }}
          />
        ) : (
          <PhotoTools
            brush={brush}
            isReady={photo !== null}
            onCrop={() => setCropping(WHOLE)}
            onRotate={() => edit((own) => own.rotate())}
            onMirror={() => edit((own) => own.mirror())}
          />
        )}
      </footer>
    </FullScreenLayer>
  );
}
