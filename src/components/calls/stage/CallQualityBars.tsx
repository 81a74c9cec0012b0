/*
 * Draws the quality of a link as four bars, lit and coloured by `level`, and puts the same
 * judgement into words in a popover. The title is looked up by level and the second line put
 * together by `detailOf`, both anew on each drawing. One open state serves two ways in: a mouse
 * opens the popover by passing over the bars, and a press toggles it through the trigger.
 */
import { Popover } from "radix-ui";
import { useState } from "react";
import { uiLocaleTag } from "@/platform/dates";
import { translate, useT } from "@/platform/i18n";
import type { CallQuality } from "@/stores/calls";

const TITLES = [
  "Связь пропала — уже чиним",
  "Связь плохая — уже чиним",
  "Связь так себе — голос может подзаикаться",
  "Связь хорошая — говорите смело",
  "Соединение лучше, чем на парковке",
];
/**
 * Indexed by level, as `TITLES` is. Place 0 is never read, because at level 0 no bar passes `at <
 * level`; level 2 lights the bars of 4 and 7 px, both in #ff9f0a.
 */
const COLORS = ["", "#ff3b30", "#ff9f0a", "#34c759", "#34c759"];
const HEIGHTS = [4, 7, 10, 13];

function detailOf({ level, rtt, loss, approx }: CallQuality): string {
  if (level === 0) return "";
  // Made a string so that a delay of 0 ms becomes "0", which is truthy and still gets shown; only
  // an undefined `rtt` drops the part.
  const delay = rtt === undefined ? "" : String(rtt);
  if (approx) {
    return delay && translate("Задержка до сервера {ms} мс · оценка приблизительная", { ms: delay });
  }
  const parts = [
    delay && translate("задержка {ms} мс", { ms: delay }),
    loss !== undefined && translate("потери {p}%", { p: loss.toLocaleString(uiLocaleTag()) }),
  ];
  // Parts without a value are "" or false and fall out here, so the dot stands only between two
  // real ones.
  return parts.filter(Boolean).join(" · ");
}

interface CallQualityBarsProps {
  quality: CallQuality;
  /** Drawn over a film. */
  onDark?: boolean;
  align?: "center" | "start";
}

/** Four bars that say how good the link is; pressed, in words. */
export function CallQualityBars({ quality, onDark = false, align = "center" }: CallQualityBarsProps) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const { level } = quality;
  const title = t(TITLES[level] ?? "");
  const detail = detailOf(quality);
  const unlit = onDark ? "rgb(255 255 255 / 35%)" : "hsl(var(--ink) / 20%)";
  return (
    <Popover.Root open={isOpen} onOpenChange={setOpen}>
      <Popover.Trigger asChild>
        <button
          type="button"
          aria-label={title}
          onPointerEnter={({ pointerType }) => pointerType === "mouse" && setOpen(true)}
          onPointerLeave={({ pointerType }) => pointerType === "mouse" && setOpen(false)}
          className="touch-area inline-flex h-[13px] items-end gap-0.5"
        >
          {HEIGHTS.map((height, at) => (
            <span
              key={height}
              className="w-[3px] rounded-[1px]"
              style={{ height, background: at < level ? COLORS[level] : unlit }}
            />
          ))}
        </button>
      </Popover.Trigger>
      {/* inside the call, not beside it: the call lies above all popovers */}
      <Popover.Content
        align={align}
        sideOffset={8}
        collisionPadding={12}
        // the pointer only passes by: the focus stays where it is
        onOpenAutoFocus={(event) => event.preventDefault()}
        onCloseAutoFocus={(event) => event.preventDefault()}
        className="plate-raised z-10 max-w-64 rounded-[12px] bg-popover px-3 py-2 text-left text-small text-popover-foreground"
      >
        <span className="block font-semibold">{title}</span>
        {detail && <span className="block opacity-80">{detail}</span>}
      </Popover.Content>
    </Popover.Root>
  );
}
