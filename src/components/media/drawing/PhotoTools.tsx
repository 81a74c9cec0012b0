/*
 * Draws the two alternative tool bars under the photo: the choice of a crop ratio, and the
 * painting and turning tools. Neither keeps state of its own. What is selected comes in through
 * props or the shared brush, and presses go back through callbacks or the brush's setters.
 */
import { CaretsToAxisDashedVertical, Crop, type LucideIcon, RotateCw } from "lucide-react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { BrushSizes, EraserButton, Swatches } from "./palette";
import type { Brush } from "./useBrush";

/** Source texts, with width divided by height; null is free. */
const RATIOS: ReadonlyArray<readonly [label: string, ratio: number | null]> = [
  ["Свободно", null],
  ["1:1", 1],
  ["4:3", 4 / 3],
  ["3:4", 3 / 4],
  ["16:9", 16 / 9],
  ["9:16", 9 / 16],
];

interface RatioChoiceProps {
  /**
   * Compared by identity with the numbers in RATIOS, so the owner has to keep the value it got
   * from onChoose as it is. A rounded 1.78 would leave 16:9 unmarked.
   */
  chosen: number | null;
  onChoose: (ratio: number | null) => void;
}

export function RatioChoice({ chosen, onChoose }: RatioChoiceProps) {
  const t = useT();
  return (
    <div className="flex gap-2 overflow-x-auto wide:justify-center">
      {RATIOS.map(([label, ratio]) => (
        <button
          key={label}
          type="button"
          aria-pressed={ratio === chosen}
          onClick={() => onChoose(ratio)}
          className={classes(
            "press min-h-10 shrink-0 rounded-pill px-4 text-row font-medium",
            ratio === chosen ? "bg-white text-black" : "bg-white/12",
          )}
        >
          {t(label)}
        </button>
      ))}
    </div>
  );
}

/** On the screen: as thick on a small picture as on a large one. */
const BRUSHES = [4, 9, 16] as const;

/**
 * The union 4 | 9 | 16, derived from the list, so the buttons and the sizes a brush accepts can't
 * drift apart.
 */
export type BrushSize = (typeof BRUSHES)[number];

interface PhotoToolsProps {
  brush: Brush<BrushSize>;
  /**
   * Holds back cropping, turning and mirroring, which need a photo. Colour, thickness and eraser
   * can be chosen before it is there.
   */
  isReady: boolean;
  onCrop: () => void;
  onRotate: () => void;
  onMirror: () => void;
}

/**
 * The dots are drawn 2 pixels wider than the size they stand for: 4 shows as 6, and 16 as 18.
 */
export function PhotoTools({ brush, isReady, onCrop, onRotate, onMirror }: PhotoToolsProps) {
  const t = useT();
  return (
    // on a phone on its side the tools stand side by side, which leaves the photo more height
    <div className="mx-auto grid max-w-100 items-center gap-3 [@media(height<500px)]:w-fit [@media(height<500px)]:max-w-none [@media(height<500px)]:grid-flow-col">
      <div className="flex items-center justify-between gap-1 [@media(height<500px)]:gap-2.5">
        <Swatches brush={brush} chosenClassName="scale-125 outline-2 outline-offset-2 outline-white" />
        <EraserButton brush={brush} className="bg-white/12" onClassName="bg-white text-black" />
      </div>
      <div className="flex justify-center gap-3">
        <BrushSizes
          brush={brush}
          sizes={BRUSHES}
          dotOf={(size) => size + 2}
          className="bg-white/12"
          chosenClassName="bg-white text-black"
        />
      </div>
      <div className="grid grid-cols-3 gap-2">
        <Tool icon={Crop} caption={t("Кадр")} disabled={!isReady} onClick={onCrop} />
        <Tool icon={RotateCw} caption={t("Повернуть")} disabled={!isReady} onClick={onRotate} />
        <Tool
          icon={CaretsToAxisDashedVertical}
          caption={t("Отразить")}
          disabled={!isReady}
          onClick={onMirror}
        />
      </div>
    </div>
  );
}

function Tool(props: { icon: LucideIcon; caption: string; disabled: boolean; onClick: () => void }) {
  // The icon gets a capital letter because JSX reads a lowercase tag as an HTML element. What
  // remains, disabled and onClick, goes to the button unchanged.
  const { icon: Icon, caption, ...button } = props;
  return (
    <button
      type="button"
      {...button}
      className="press grid min-h-13 justify-items-center gap-1 rounded-[14px] py-2 text-[length:min(var(--text-tiny),4.4vw)] hover:bg-white/12 disabled:opacity-50"
    >
      <Icon size={20} aria-hidden />
      {caption}
    </button>
  );
}
