/*
 * Shows a picture file in a frame of fixed shape, lets the user drag and zoom it, and hands over
 * what stands in the frame as a new file. The file is loaded into an image, and once the frame's
 * width is known too, both make a Framing, which does the geometry. The placement (zoom and
 * offset) is the one state that dragging, pinching, the slider and the final cut share. Changes to
 * it go through Framing, so the frame stays covered. Until there is a Framing, the slider and the
 * finish button are disabled.
 */
import { Check, ZoomIn } from "lucide-react";
import { type PointerEvent, useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { FullScreenLayer, IconButton, MaskIcon, Slider, Spinner, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { createSurface, encodeCanvas, middleOf, type Placement, pinchDistance } from "@/platform/pictures";
import type { Point } from "@/platform/point";
import { toast } from "@/platform/toast";
import { Framing, MAX_ZOOM } from "./framing";

export interface ImageCropperProps {
  file: File;
  /** Width divided by height. */
  aspect: number;
  /** Width of the result in pixels. */
  outWidth: number;
  /** Keeps transparent parts; otherwise they get a ground. */
  keepsTransparency?: boolean;
  /**
   * Called too when the file can't be loaded as an image, after a toast.
   */
  onCancel: () => void;
  /**
   * Gets the untouched original when cutting or encoding fails, so its type and size may differ
   * from what was asked for.
   */
  onDone: (file: File) => void;
}

const QUALITY = 0.85;
/** Wide frames, such as covers, get more room. */
const widestFrame = (aspect: number): number => (aspect >= 2 ? 560 : 320);
/** Height of both bars, which the frame leaves free: a phone on its side is low. */
const BARS_PX = 190;

/**
 * Null while the file loads. The object URL must outlive the loading, because the layer shows the
 * same URL in its own img element.
 */
function usePicture(file: File, onUnreadable: () => void): HTMLImageElement | null {
  const [loaded, setLoaded] = useState<{ file: File; picture: HTMLImageElement } | null>(null);
  // The caller passes a new closure with each render. As an effect event it stays out of the
  // dependencies, so only another file starts a new load.
  const giveUp = useEffectEvent(onUnreadable);
  useEffect(() => {
    const picture = new Image();
    const url = URL.createObjectURL(file);
    picture.onload = () => setLoaded({ file, picture });
    picture.onerror = () => giveUp();
    picture.src = url;
    // Handlers go first: a file that was replaced or closed can then neither set state nor cancel
    // the layer.
    return () => {
      picture.onload = null;
      picture.onerror = null;
      URL.revokeObjectURL(url);
    };
  }, [file]);
  // After a change of file the state still holds the old picture, whose URL is already revoked.
  // Comparing the files hides it until the new one has loaded.
  return loaded?.file === file ? loaded.picture : null;
}

export default function CropperLayer({ file, onCancel, onDone, ...form }: ImageCropperProps) {
  const { aspect } = form;
  const t = useT();
  const picture = usePicture(file, () => {
    toast.error(t("Не удалось открыть файл"));
    onCancel();
  });
  const frame = useRef<HTMLDivElement>(null);
  // 0 until the observer first reports; no framing is made before that.
  const [frameWidth, setFrameWidth] = useState(0);
  const [placement, setPlacement] = useState<Placement>({ scale: 1, x: 0, y: 0 });
  const [isBusy, setBusy] = useState(false);

  useEffect(() => {
    if (!frame.current) return;
    const observer = new ResizeObserver(([entry]) => setFrameWidth(entry?.contentRect.width ?? 0));
    observer.observe(frame.current);
    return () => observer.disconnect();
  }, []);

  // With a frame of 320 by 320 and a picture of 800 by 200, Framing scales by 1.6, the larger of
  // 320/800 and 320/200, so at zoom 1 the picture is drawn 1280 by 320.
  const framing = useMemo(() => {
    if (!picture || !frameWidth) return null;
    const { naturalWidth: width, naturalHeight: height } = picture;
    return new Framing({ width: frameWidth, height: Math.round(frameWidth / aspect) }, { width, height });
  }, [picture, frameWidth, aspect]);
  const [centred, setCentred] = useState<Framing | null>(null);
  // Set while rendering, so React renders again before anything with the old placement is shown.
  // Remembering the framing keeps this from looping. A resized frame centres the picture anew but
  // keeps the zoom.
  if (framing && framing !== centred) {
    setCentred(framing);
    setPlacement(framing.centre(placement.scale));
  }

  const isHere = useIsHere();
  const finish = async () => {
    if (!picture || !framing || isBusy) return;
    setBusy(true);
    const cropped = await crop(picture, framing.regionOf(placement), { file, ...form }).catch(() => null);
    if (!isHere.current) return; // cancelled meanwhile
    // Freed before the result is handed over, so a caller that leaves the layer open can have
    // another cut made.
    setBusy(false);
    onDone(cropped ?? file);
  };

  const size = framing?.sizeAt(placement.scale);
  return (
    <FullScreenLayer
      label={t("Кадрирование фото")}
      onCancel={onCancel}
      className="on-fill bg-black/90 text-white"
    >
      <header className="flex items-center justify-between gap-3 px-3 pt-[calc(var(--sat)+10px)]">
        <IconButton label={t("Отмена")} onClick={onCancel} className="hover:bg-white/15">
          <MaskIcon name="close" size={22} />
        </IconButton>
        <p className="text-center text-small text-balance text-white/80">
          {t("Двигайте и щипком меняйте масштаб")}
        </p>
        <IconButton
          label={t("Готово")}
          variant="primary"
          disabled={!framing || isBusy}
          onClick={() => void finish()}
        >
          {isBusy ? <Spinner /> : <Check size={22} />}
        </IconButton>
      </header>
      <div className="grid min-h-0 flex-1 place-items-center px-5">
        <div
          ref={frame}
          style={{
            aspectRatio: aspect,
            maxWidth: `min(${widestFrame(aspect)}px, (100dvh - ${BARS_PX}px) * ${aspect})`,
          }}
          className="relative w-full touch-none overflow-hidden bg-black outline outline-white/40"
          {...usePlacing(framing, placement, setPlacement)}
        >
          {picture && size && (
            <img
              src={picture.src}
              alt=""
              draggable={false}
              className="absolute top-0 left-0 max-w-none"
              style={{ ...size, transform: `translate(${placement.x}px, ${placement.y}px)` }}
            />
          )}
        </div>
      </div>
      <footer className="mx-auto flex w-full max-w-90 items-center gap-3 px-6 pt-4 pb-[calc(var(--sab)+24px)]">
        <ZoomIn size={20} aria-hidden className="shrink-0" />
        <Slider
          aria-label={t("Масштаб")}
          min={1}
          max={MAX_ZOOM}
          step={0.01}
          value={placement.scale}
          disabled={!framing}
          onValueChange={(zoom) => {
            if (!framing) return;
            const { width, height } = framing.frame;
            // The slider has no fingers to zoom about, so the middle of the frame stays in place.
            setPlacement(framing.zoom(placement, { x: width / 2, y: height / 2 }, zoom));
          }}
          className="w-full text-white [--ink:0_0%_100%] [--surface-1:0_0%_0%]"
        />
      </footer>
    </FullScreenLayer>
  );
}

/**
 * Takes a function, not a value: several moves can arrive before the next render, and each must
 * build on the one before.
 */
type Change = (change: (placement: Placement) => Placement) => void;

/** Drags the picture with one finger or the mouse, zooms it with two. */
function usePlacing(framing: Framing | null, { scale }: Placement, change: Change) {
  // The last known position of each pressed pointer, in window coordinates.
  const pointers = useRef(new Map<number, Point>());
  // How things stood when the second finger came down; null when no pinch is under way.
  const pinch = useRef<{ distance: number; focus: Point; zoom: number } | null>(null);

  const press = (event: PointerEvent<HTMLElement>) => {
    // Moves and the release still arrive here when the finger leaves the frame.
    event.currentTarget.setPointerCapture(event.pointerId);
    pointers.current.set(event.pointerId, { x: event.clientX, y: event.clientY });
    if (pointers.current.size !== 2) return;
    const [one, other] = [...pointers.current.values()] as [Point, Point];
    // The focus is measured from the frame's corner, as the placement is.
    const { left, top } = event.currentTarget.getBoundingClientRect();
    const middle = middleOf(one, other);
    pinch.current = {
      distance: pinchDistance(one, other),
      focus: { x: middle.x - left, y: middle.y - top },
      zoom: scale,
    };
  };
  const move = ({ pointerId, clientX: x, clientY: y }: PointerEvent) => {
    // A mouse that only hovers was never pressed, so it has no entry and moves nothing.
    const last = pointers.current.get(pointerId);
    if (!last || !framing) return;
    // Recorded during a pinch too, so the finger that stays down afterwards goes on dragging
    // without a jump.
    pointers.current.set(pointerId, { x, y });
    const begun = pinch.current;
    if (begun && pointers.current.size >= 2) {
      const [one, other] = [...pointers.current.values()] as [Point, Point];
      // Measured from the start of the pinch, not from the last move: fingers that go from 100 to
      // 150 pixels apart, begun at zoom 2, ask for zoom 3. Framing limits the result.
      const ratio = pinchDistance(one, other) / begun.distance;
      change((placement) => framing.zoom(placement, begun.focus, begun.zoom * ratio));
    } else {
      change((placement) =>
        framing.keep({ ...placement, x: placement.x + x - last.x, y: placement.y + y - last.y }),
      );
    }
  };
  const release = ({ pointerId }: PointerEvent) => {
    pointers.current.delete(pointerId);
    if (pointers.current.size < 2) pinch.current = null;
  };
  return { onPointerDown: press, onPointerMove: move, onPointerUp: release, onPointerCancel: release };
}

async function crop(
  picture: HTMLImageElement,
  region: [number, number, number, number],
  { file, aspect, outWidth, keepsTransparency }: Omit<ImageCropperProps, "onCancel" | "onDone">,
): Promise<File | null> {
  // The region is in pixels of the picture and is stretched to the wanted size. The 800 by 200
  // picture centred in a 320 frame lies at x -480, which gives the region 300, 0, 200, 200.
  const surface = createSurface(outWidth, outWidth / aspect);
  if (!surface) return null;
  const { canvas, pen } = surface;
  pen.imageSmoothingQuality = "high";
  pen.drawImage(picture, ...region, 0, 0, canvas.width, canvas.height);
  // Looks at the cut result, so transparency outside the frame doesn't make it a PNG. The pixels
  // are read only where transparency is wanted.
  const isPng = keepsTransparency && isSeeThrough(pen);
  return encodeCanvas(canvas, file.name, isPng ? "image/png" : "image/jpeg", QUALITY);
}

function isSeeThrough(pen: CanvasRenderingContext2D): boolean {
  const { data } = pen.getImageData(0, 0, pen.canvas.width, pen.canvas.height);
  // Each pixel takes four bytes, red, green, blue and alpha, so alpha stands at 3, 7, 11 and so
  // on. The first one below 255 settles it.
  for (let alpha = 3; alpha < data.length; alpha += 4) if (data[alpha]! < 255) return true;
  return false;
}
