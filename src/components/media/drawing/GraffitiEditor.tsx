/*
 * A full-screen editor for drawing on a square, transparent canvas. Pointer events become points
 * in canvas pixels and go to a StrokeList, which holds the strokes outside React; only the number
 * of finished ones is copied into state, to switch the buttons. Finishing ends the open stroke,
 * exports the canvas and hands the image to the parent, which saves it and reports that through
 * the busy prop. While busy, the editor takes no new strokes and can't be cancelled.
 */
import { Check, Trash2, Undo2 } from "lucide-react";
import { type PointerEvent, useMemo, useRef, useState } from "react";
import {
  askConfirm,
  Button,
  classes,
  FullScreenLayer,
  IconButton,
  MaskIcon,
  useIsHere,
} from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Point } from "@/platform/point";
import { toast } from "@/platform/toast";
import { CHECKERBOARD } from "./checkerboard";
import { exportDrawing } from "./exportDrawing";
import { BrushSizes, EraserButton, Swatches } from "./palette";
import { StrokeList } from "./StrokeList";
import { useBrush } from "./useBrush";

/**
 * Width and height of the canvas in its own pixels, however large it is shown.
 */
const SIDE = 1024;
/** In pixels of the canvas. */
const BRUSHES = [10, 22, 42] as const;
/** Height of header and tools. */
const BARS_PX = 260;
/**
 * The largest side on the screen, in CSS pixels.
 */
const LARGEST_PX = 640;

interface GraffitiEditorProps {
  onCancel: () => void;
  /**
   * The editor stays open after this call; the parent decides when it goes.
   */
  onDone: (image: File) => void;
  /** The drawing is being saved. */
  busy: boolean;
}

export function GraffitiEditor({ onCancel, onDone, busy }: GraffitiEditorProps) {
  const t = useT();
  // State rather than a ref: the strokes can be made only once the canvas exists, and setting
  // state brings the render that makes them.
  const [canvas, setCanvas] = useState<HTMLCanvasElement | null>(null);
  const strokes = useMemo(() => {
    const pen = canvas?.getContext("2d");
    return pen ? new StrokeList(pen) : null;
  }, [canvas]);
  /** Finished ones. */
  const [count, setCount] = useState(0);
  const brush = useBrush<(typeof BRUSHES)[number]>(22);

  const isFinishing = useRef(false);
  const isHere = useIsHere();
  // Changes that can alter the number of finished strokes go through here, as React doesn't notice
  // what happens inside the list.
  const change = (act: (list: StrokeList) => void) => {
    if (!strokes) return;
    act(strokes);
    setCount(strokes.count);
  };
  const cancel = async () => {
    if (busy) return;
    // A stroke still under the finger counts as a drawing too, though the count leaves it out.
    const isDrawn = strokes !== null && (strokes.count > 0 || strokes.isDrawing);
    // An empty canvas closes without a question.
    if (!isDrawn || (await askConfirm(t("Выбросить рисунок?"), { ok: t("Выбросить") }))) onCancel();
  };
  const finish = async () => {
    // `busy` comes too late to stop a quick second press
    if (!strokes || busy || isFinishing.current) return;
    // A ref changes at once, while state would show only in the next render.
    isFinishing.current = true;
    // Must come before the export, so that no stroke is still open when the canvas is read.
    strokes.end();
    // A failed export is treated like one that gives no image: the toast appears and the drawing
    // stays.
    const image = await exportDrawing(strokes.pen).catch(() => null);
    // Cleared in either case, so the user can draw on and press again.
    isFinishing.current = false;
    if (!isHere.current) return; // cancelled meanwhile
    if (image) onDone(image);
    else toast.error(t("Нарисуйте что-нибудь"));
  };

  const press = (event: PointerEvent<HTMLElement>) => {
    if (busy) return;
    // Keeps the stroke going when the pointer leaves the canvas, and makes sure its release
    // arrives here.
    event.currentTarget.setPointerCapture(event.pointerId);
    const [point] = pointsOf(event);
    // The count needn't change yet: it holds finished strokes, and this one is added on release.
    if (point) strokes?.begin(event.pointerId, brush.look, point);
  };
  const release = ({ pointerId }: PointerEvent) => change((list) => list.end(pointerId));

  return (
    <FullScreenLayer
      label={t("Граффити")}
      level="popover"
      onCancel={() => void cancel()}
      className="items-center gap-4 pt-(--sat) pb-[calc(var(--sab)+12px)]"
    >
      {/* large text ends where title and button still fit beside each other */}
      <header className="grid w-full grid-cols-[minmax(auto,1fr)_minmax(0,auto)_minmax(auto,1fr)] items-center gap-3 px-3 pt-2.5">
        <IconButton label={t("Отмена")} disabled={busy} onClick={() => void cancel()}>
          <MaskIcon name="close" size={22} />
        </IconButton>
        <h2 className="truncate text-[length:min(var(--text-title),5vw)] leading-tight font-semibold">
          {t("Граффити")}
        </h2>
        <Button
          busy={busy}
          disabled={count === 0}
          onClick={() => void finish()}
          className="min-h-10 justify-self-end px-4 text-[length:min(var(--text-row),4.5vw)] whitespace-nowrap"
        >
          <Check size={18} />
          {t("Готово")}
        </Button>
      </header>
      <div className="mx-4 grid min-h-0 flex-1 [container-type:size] place-items-center self-stretch">
        <canvas
          ref={setCanvas}
          width={SIDE}
          height={SIDE}
          role="img"
          aria-label={t("Холст для рисования")}
          onPointerDown={press}
          onPointerMove={(event) => strokes?.extend(event.pointerId, pointsOf(event))}
          onPointerUp={release}
          onPointerCancel={release}
          style={{ width: `min(100cqw, 100cqh, var(--app-height, 100dvh) - ${BARS_PX}px, ${LARGEST_PX}px)` }}
          className={classes(
            "aspect-square cursor-crosshair touch-none rounded-card border border-border",
            CHECKERBOARD,
          )}
        />
      </div>
      <div className="flex max-w-full gap-[10px] px-[12px] py-1">
        <Swatches brush={brush} chosenClassName="scale-110 outline-2 outline-offset-2 outline-primary" />
      </div>
      <div className="flex flex-wrap items-center justify-center gap-2 px-3">
        <BrushSizes
          brush={brush}
          sizes={BRUSHES}
          dotOf={(size) => 4 + size / 3}
          className="bg-surface-3"
          chosenClassName="outline-2 outline-primary"
        />
        <span className="mx-1 h-6 w-px bg-divider" />
        <EraserButton
          brush={brush}
          className="bg-surface-3"
          onClassName="bg-primary text-primary-foreground"
        />
        <IconButton
          label={t("Отменить")}
          disabled={count === 0}
          onClick={() => change((list) => list.undo())}
        >
          <Undo2 size={20} />
        </IconButton>
        <IconButton
          label={t("Очистить")}
          disabled={count === 0}
          onClick={() => change((list) => list.clear())}
        >
          <Trash2 size={19} />
        </IconButton>
      </div>
    </FullScreenLayer>
  );
}

/** Where the pointer has been since the last event, in pixels of the canvas. */
function pointsOf({ currentTarget, nativeEvent }: PointerEvent<HTMLElement>): Point[] {
  // The canvas is shown at another size than it has. Shown 512 pixels wide, a pointer 128 from its
  // left edge gives 128 / 512 * 1024 = 256.
  const { left, top, width, height } = currentTarget.getBoundingClientRect();
  // Browsers may bundle several movements into one event. Taking them apart keeps fast curves
  // round; where the method is missing or its list is empty, the event itself serves as the one
  // point.
  const between = nativeEvent.getCoalescedEvents?.() ?? [];
  return (between.length > 0 ? between : [nativeEvent]).map(({ clientX, clientY }) => ({
    x: ((clientX - left) / width) * SIDE,
    y: ((clientY - top) / height) * SIDE,
  }));
}
