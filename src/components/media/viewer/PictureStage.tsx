import {
  type CSSProperties,
  type PointerEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useState,
} from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import type { Point } from "@/platform/point";
import { useStore } from "@/platform/store";
import { useSignedMediaState } from "@/server/media";
import type { ImageViewerProps } from "./ImageViewer";
import { type PictureGestures, SLIDE_MS, type View, type ViewerSide } from "./PictureGestures";

const SETTLE_MS = 180;
const CURVE = "cubic-bezier(0.2, 0.8, 0.2, 1)";
const LINE_PX = 16;

/** The size of the area, and of the shown picture before it is zoomed. */
export function measureStage(stage: HTMLElement | null): ReturnType<ViewerSide["measure"]> {
  const picture = stage?.querySelector<HTMLElement>("[data-shown] img");
  return {
    area: { width: stage?.clientWidth ?? 0, height: stage?.clientHeight ?? 0 },
    picture: { width: picture?.offsetWidth ?? 0, height: picture?.offsetHeight ?? 0 },
  };
}

/** Thinner ones show nothing. */
const THINNEST_PX = 80;
const MOST_ENLARGED = 4;

/** Enlarges a long strip, which would fit the screen only as a thin line. Empty for all other pictures. */
function stripStyle({ naturalWidth, naturalHeight, parentElement }: HTMLImageElement): CSSProperties {
  const { clientWidth = 0, clientHeight = 0 } = parentElement ?? {};
  const fit = Math.min(1, clientWidth / naturalWidth, clientHeight / naturalHeight);
  const thin = Math.min(naturalWidth, naturalHeight);
  // more than that would only show its dots
  const scale = Math.min(THINNEST_PX / thin, MOST_ENLARGED);
  if (!thin || thin * fit >= THINNEST_PX / 2 || scale <= fit) return {};
  const [width, height] = [naturalWidth * scale, naturalHeight * scale];
  return { width, height, maxWidth: "none", maxHeight: "none", flexShrink: 0 };
}

function fromMiddle(stage: HTMLElement, event: { clientX: number; clientY: number }): Point {
  const { left, top, width, height } = stage.getBoundingClientRect();
  return { x: event.clientX - left - width / 2, y: event.clientY - top - height / 2 };
}

interface PictureStageProps extends Pick<ImageViewerProps, "items" | "index" | "localMap"> {
  ref: RefObject<HTMLDivElement | null>;
  gestures: PictureGestures;
  children: ReactNode;
}

/** The shown picture between its neighbours, and everything that hands do to it. */
export function PictureStage({ ref, items, index, localMap, gestures, children }: PictureStageProps) {
  const view = useStore(gestures.view);

  useEffect(() => {
    const stage = ref.current;
    if (!stage) return;
    const cleanup = new Cleanup();
    // not through React, whose wheel listener is passive: the page would zoom as well
    const turnWheel = (event: WheelEvent) => {
      event.preventDefault();
      const unit = [1, LINE_PX, stage.clientHeight][event.deltaMode] ?? 1;
      gestures.wheel(fromMiddle(stage, event), event.deltaY * unit);
    };
    cleanup.add(listen(stage, "wheel", turnWheel, { passive: false }));
    // A double click in the chat: the first click opened the viewer, the second lands here and is no tap. Heard on the
    // window, since `dropStrayPresses` lets it go no further.
    const finishClick = ({ detail, defaultPrevented }: MouseEvent) => {
      if (detail > 1 || defaultPrevented) gestures.forgetTap();
    };
    cleanup.add(listen(window, "click", finishClick, { capture: true }));
    const observer = new ResizeObserver(() => gestures.refit());
    observer.observe(stage);
    cleanup.add(() => observer.disconnect());
    return () => cleanup.run();
  }, [ref, gestures]);

  const press = (event: PointerEvent<HTMLElement>) => {
    if (event.pointerType === "mouse" && event.button !== 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    gestures.down(event.pointerId, fromMiddle(event.currentTarget, event), event.timeStamp);
  };
  const release = (event: PointerEvent<HTMLElement>) => gestures.up(event.pointerId, event.timeStamp);

  return (
    <div
      ref={ref}
      className="relative min-h-0 flex-1 touch-none overflow-hidden"
      onPointerDown={press}
      onPointerMove={(event) => gestures.move(event.pointerId, fromMiddle(event.currentTarget, event))}
      onPointerUp={release}
      onPointerCancel={release}
    >
      <div
        className="absolute inset-0"
        style={{
          transform: view.strip ? `translateX(${view.strip}px)` : undefined,
          transition: transitionOf(view),
        }}
      >
        {[index - 1, index, index + 1].map((at) => {
          const item = items[at];
          return (
            item && (
              <div
                // the neighbour's element becomes the shown one: nothing is loaded or decoded again
                key={`${at} ${item.raw}`}
                data-shown={at === index || undefined}
                aria-hidden={at !== index}
                className="absolute inset-0 flex items-center justify-center"
                style={{ transform: `translateX(${(at - index) * 100}%)` }}
              >
                <Picture
                  address={localMap?.get(item.raw) ?? item.raw}
                  name={item.name}
                  isShown={at === index}
                  style={at === index ? placed(view) : undefined}
                />
              </div>
            )
          );
        })}
      </div>
      {children}
    </div>
  );
}

const transitionOf = ({ motion }: View): string =>
  motion === "follow" ? "none" : `transform ${motion === "slide" ? SLIDE_MS : SETTLE_MS}ms ${CURVE}`;

function placed(view: View): CSSProperties {
  const { scale, x, y } = view.picture;
  const shrunk = scale * (1 - Math.min(view.drop / 1600, 0.15));
  return {
    transform: `translate(${x}px, ${y + view.drop}px) scale(${shrunk})`,
    transition: transitionOf(view),
  };
}

function Picture(props: { address: string; name: string; isShown: boolean; style?: CSSProperties }) {
  const t = useT();
  const { url, recover } = useSignedMediaState(props.address);
  const [size, setSize] = useState<CSSProperties | null>(null);
  /** Isn't drawn: the browser would write the picture's name across "Загрузка…". */
  const [brokenUrl, setBrokenUrl] = useState("");
  const isLoaded = size !== null;
  return (
    <>
      {props.isShown && !isLoaded && (
        // late: what is at hand shows at once
        <p className="absolute animate-[appear_200ms_300ms_backwards] text-row text-white/70">
          {t("Загрузка…")}
        </p>
      )}
      {url && url !== brokenUrl && (
        <img
          src={url}
          alt={props.name}
          draggable={false}
          onError={() => {
            setBrokenUrl(url);
            void recover();
          }}
          onLoad={({ currentTarget }) => setSize(stripStyle(currentTarget))}
          style={{ ...props.style, ...size }}
          className="max-h-full max-w-full object-contain"
        />
      )}
    </>
  );
}
