/*
 * Shows one picture of a list over the full screen, with bars, side buttons, a menu and an
 * optional footer. The caller owns the index: swipes, arrow keys and side buttons all end in
 * `turn`, which asks for another one, and the new index then resets the gestures. PictureGestures
 * keeps zoom and drag in a store that this component reads on render, and it calls back through a
 * `side` object renewed after each render.
 */
import { ChevronLeft, ChevronRight } from "lucide-react";
import { type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { classes, FullScreenLayer, IconButton, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Point } from "@/platform/point";
import { useStore } from "@/platform/store";
import { Heart } from "./Heart";
import { PictureGestures, type Step, type ViewerSide } from "./PictureGestures";
import { measureStage, PictureStage } from "./PictureStage";
import { ViewerMenu } from "./ViewerMenu";

export interface ViewerItem {
  /** Media reference of the picture, or its address on this device. */
  raw: string;
  name: string;
  messageId: string;
}

export interface ViewerAction {
  label: string;
  icon: ReactNode;
  onClick: () => void;
  danger?: boolean;
}

export interface ImageViewerProps {
  items: readonly ViewerItem[];
  index: number;
  /** The caller moves `index`. */
  onIndex: (index: number) => void;
  onClose: () => void;
  /**
   * When empty, the menu button is left out and a tap on the picture does nothing.
   */
  actions: readonly ViewerAction[];
  /** Addresses on this device by media reference, such as that of a picture still on its way up. */
  localMap?: ReadonlyMap<string, string>;
  /** In place of the zoom. */
  onDoubleTap?: () => void;
  footer?: ReactNode;
}

/** Draws nothing when the picture has left the list. */
export default function ImageViewer(props: ImageViewerProps) {
  // The check sits outside Viewer so that its hooks run unconditionally. When the picture
  // disappears from the list, Viewer unmounts and its gestures are stopped.
  return props.items[props.index] ? <Viewer {...props} /> : null;
}

/** The bars' buttons must be readable over any picture. */
const GLASS = "bg-black/45 text-white hover:bg-black/60 active:bg-black/60";

function Viewer(props: ImageViewerProps) {
  const { items, index, onClose, actions, footer } = props;
  const t = useT();
  const [isMenuOpen, setMenuOpen] = useState(false);
  // Points are only appended, so the position in the list can serve as the key. A heart that has
  // ended stays in the list but draws nothing.
  const [hearts, setHearts] = useState<readonly Point[]>([]);
  const stage = useRef<HTMLDivElement>(null);

  // Before the first and after the last item the lookup gives undefined, so the ends of the list
  // need no check of their own.
  const hasNeighbour = (step: Step) => items[index + step] !== undefined;
  const turn = (step: Step) => {
    // Keys and buttons are ignored while a picture slides, or one slide could lead to two turns.
    // The slide's own call gets through because the gestures clear their timer before they call
    // `turn`. `gestures` is declared further down, which works since `turn` runs only after the
    // render has reached it.
    if (!hasNeighbour(step) || gestures.isSliding) return;
    setMenuOpen(false);
    props.onIndex(index + step);
  };
  const side: ViewerSide = {
    measure: () => measureStage(stage.current),
    hasNeighbour,
    turn,
    // A tap beside the picture closes the viewer, and one on it opens the menu.
    tap: (isOnPicture) => {
      if (!isOnPicture) onClose();
      else if (actions.length > 0) setMenuOpen(true);
    },
    doubleTap: (point) => {
      // False hands the double tap back to the gestures, which then zoom. True means that it was
      // used here, so the picture keeps its scale.
      if (!props.onDoubleTap) return false;
      setHearts((shown) => [...shown, point]);
      props.onDoubleTap();
      return true;
    },
    close: onClose,
  };
  // The initialiser runs for the first render and the instance is kept, so a finger that is down,
  // or a slide under way, survives later renders.
  const [gestures] = useState(() => new PictureGestures(side));
  // Without this the gestures would go on calling the functions of the first render, with its
  // index and its actions. A layout effect swaps them before the browser paints.
  useLayoutEffect(() => {
    gestures.viewer = side;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: every picture begins whole
  useLayoutEffect(() => gestures.reset(), [gestures, index]);
  // On unmounting, a waiting single tap or an unfinished slide must not call the caller's
  // functions any more.
  useEffect(() => () => gestures.stop(), [gestures]);
  const view = useStore(gestures.view);

  const turnByKey = (event: KeyboardEvent<HTMLElement>) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key] as Step | undefined;
    // React also hands on keys pressed in a sheet above the viewer
    const isOurs = event.currentTarget.contains(event.target as Node);
    // Arrows with Alt, Ctrl or Meta are left to the browser, which uses some of them for going
    // back and forward.
    if (!step || !isOurs || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    turn(step);
  };
  // The controls fade as the picture is dragged down: a drop of 60 gives 0.5, and from 120 on they
  // are invisible. During the drag they follow without delay; the transition is for the way back.
  // The black ground reuses this style with a slower opacity of its own that stops at 0.3.
  const fading = {
    opacity: Math.max(0, 1 - view.drop / 120),
    transition: view.motion === "follow" ? "none" : "opacity 180ms ease-out",
  };
  // The result is false at an end of the list, and React draws nothing for it.
  const sideButton = (step: Step, label: string, icon: ReactNode) =>
    hasNeighbour(step) && (
      <IconButton
        label={label}
        onClick={() => turn(step)}
        style={fading}
        className={classes(
          GLASS,
          "absolute inset-y-0 z-10 my-auto hidden size-11 wide:inline-grid",
          step < 0 ? "left-[calc(var(--sal)+16px)]" : "right-[calc(var(--sar)+16px)]",
        )}
      >
        {icon}
      </IconButton>
    );

  return (
    <FullScreenLayer
      label={t("Просмотр фото")}
      onCancel={() => (isMenuOpen ? setMenuOpen(false) : onClose())}
      onKeyDown={turnByKey}
      className="on-fill overflow-hidden bg-transparent text-white"
    >
      <div
        aria-hidden
        className="absolute inset-0 bg-black"
        style={{ ...fading, opacity: 1 - Math.min(view.drop / 450, 0.7) }}
      />
      <PictureStage ref={stage} items={items} index={index} localMap={props.localMap} gestures={gestures}>
        {hearts.map((point, at) => (
          <Heart key={at} {...point} />
        ))}
      </PictureStage>
      <header
        style={fading}
        className="pointer-events-none absolute inset-x-0 top-0 z-10 flex items-center justify-between gap-3 pt-[calc(var(--sat)+10px)] pr-[calc(var(--sar)+12px)] pl-[calc(var(--sal)+12px)] [&>*]:pointer-events-auto"
      >
        <IconButton label={t("Закрыть")} onClick={onClose} className={GLASS}>
          <MaskIcon name="close" size={20} />
        </IconButton>
        {items.length > 1 && (
          <p className="figures rounded-pill bg-black/45 px-3 py-1 text-small font-medium">
            {t("{n} из {total}", { n: index + 1, total: items.length })}
          </p>
        )}
        {actions.length > 0 ? (
          <IconButton label={t("Меню")} onClick={() => setMenuOpen(true)} className={GLASS}>
            <MaskIcon name="actMore" size={20} />
          </IconButton>
        ) : (
          <span className="w-10" />
        )}
      </header>
      {sideButton(-1, t("Предыдущая"), <ChevronLeft size={24} />)}
      {sideButton(1, t("Следующая"), <ChevronRight size={24} />)}
      {footer && (
        <footer
          style={fading}
          className="absolute bottom-[calc(var(--sab)+16px)] left-1/2 z-10 max-w-full -translate-x-1/2"
        >
          {footer}
        </footer>
      )}
      {isMenuOpen && <ViewerMenu actions={actions} onClose={() => setMenuOpen(false)} />}
    </FullScreenLayer>
  );
}
