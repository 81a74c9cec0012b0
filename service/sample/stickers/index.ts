import type { PackKind } from "@/server/api/records";
import { CREATURES } from "./creatures";
import { DOTS } from "./dots";
import { type Drawing, tgsOf } from "./lottie";
import { draw, POSES } from "./poses";

export interface DrawnSticker {
  name: string;
  emoji: string;
  keyword: string;
  drawing: Drawing;
}

/** Five creatures that do everything the others do, a mood after the other. */
export const figures: readonly DrawnSticker[] = POSES.flatMap((pose) =>
  Object.entries(CREATURES).map(([name, creature]) => ({
    name: `${name}-${pose.keyword}`,
    emoji: pose.emoji,
    keyword: pose.keyword,
    drawing: draw(creature, pose),
  })),
);

export const dots: readonly DrawnSticker[] = DOTS.map(({ emoji, drawing }, i) => ({
  name: `dot-${i}`,
  emoji,
  keyword: "",
  drawing,
}));

/** A dozen finished files, for a pack that comes from elsewhere. */
export const drawSet = (kind: PackKind): Array<{ emoji: string; file: Buffer }> =>
  (kind === "emoji" ? dots : figures)
    .filter((_, i) => i % 5 === 2)
    .map(({ emoji, drawing }) => ({ emoji, file: tgsOf(drawing) }));

export { signs } from "./signs";
