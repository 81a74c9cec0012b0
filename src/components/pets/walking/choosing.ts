import type { PetMood } from "@/server/api/records";
import { type PetPack, type PetPoseChoice, sleepsNow } from "@/stores/pet-packs";

/** How often a pet sleeps at night, rather than doing anything else. */
const NIGHT_SHARE = 0.7;
const NIGHT_SLEEP: PetPoseChoice = { pose: "sleep", min: 20, max: 50, target: "owner", w: 1 };
/** In groups, how often a pet that could go anywhere chooses its owner's messages. */
const HOME_SHARE = 0.7;
const STAY_SHARE = 0.55;

const does = (
  pose: string,
  min: number,
  max: number,
  target: PetPoseChoice["target"],
  w: number,
): PetPoseChoice => ({ pose, min, max, target, w });

/** What pets do by their mood, whatever their species. */
export const PET_POSES: Readonly<Record<PetMood, readonly PetPoseChoice[]>> = {
  happy: [
    does("sleep", 14, 40, "owner", 3),
    does("purr", 3, 6, "owner", 2),
    does("belly", 6, 14, "owner", 1),
    does("lie", 8, 20, "owner", 2),
    does("walk", 2, 4, "any", 2),
  ],
  content: [
    does("sit", 4, 9, "any", 3),
    does("lie", 8, 18, "owner", 2),
    does("walk", 2, 4, "any", 3),
    does("sleep", 12, 30, "owner", 1),
    does("purr", 3, 5, "owner", 1),
  ],
  bored: [
    does("walk", 2, 5, "any", 4),
    does("sit", 4, 8, "any", 2),
    does("lie", 6, 14, "any", 2),
    does("scratch", 2, 4, "other", 1),
  ],
  hungry: [does("scratch", 3, 6, "other", 4), does("walk", 2, 4, "any", 2), does("sad", 5, 9, "owner", 1)],
  lonely: [does("bury", 3, 5, "other", 3), does("sulk", 5, 10, "owner", 3), does("walk", 2, 4, "any", 1)],
  sad: [does("sad", 8, 16, "owner", 4), does("lie", 8, 16, "owner", 2)],
  sick: [does("sick", 20, 40, "owner", 5)],
  overfed: [does("belly", 8, 18, "any", 5), does("sleep", 14, 30, "any", 2)],
};

export function weightedPick(
  choices: readonly PetPoseChoice[],
  random = Math.random,
): PetPoseChoice | undefined {
  let rest = random() * choices.reduce((sum, { w }) => sum + w, 0);
  for (const choice of choices) {
    rest -= choice.w;
    if (rest <= 0) return choice;
  }
  return choices.at(-1);
}

export interface Situation {
  mood: string;
  pack: Pick<PetPack, "poses" | "extras">;
  isGroup: boolean;
  /** Somebody wants less motion. */
  isStill: boolean;
  time?: Date;
}

/** What the pet does next. */
export function choosePose(
  { mood, pack, isGroup, isStill, time }: Situation,
  random = Math.random,
): PetPoseChoice {
  if (sleepsNow(mood, time) && random() < NIGHT_SHARE) return NIGHT_SLEEP;
  const known = (Object.hasOwn(PET_POSES, mood) ? mood : "content") as PetMood;
  const possible = [...PET_POSES[known], ...(pack.extras?.[known] ?? [])].filter(
    ({ pose }) => pose === "walk" || Object.hasOwn(pack.poses, pose),
  );
  const picked = weightedPick(possible, random) ?? does("sit", 4, 9, "any", 1);
  const isHome = isGroup && picked.target === "any" && random() < HOME_SHARE;
  return {
    ...picked,
    pose: isStill && picked.pose === "walk" ? "sit" : picked.pose,
    target: isHome ? "owner" : picked.target,
  };
}

/** Where a pet may stand: its own point anywhere between two others, in px. */
export interface Stand {
  /** On a message of its owner. */
  own: boolean;
  left: number;
  right: number;
}

export const within = ({ left, right }: Stand, x: number): number => Math.min(Math.max(x, left), right);

/** The place for a pose. `current` is where the pet stands now, at `x`; null when it is nowhere to be seen. */
export function choosePlace<Perch extends Stand>(
  { pose, target }: Pick<PetPoseChoice, "pose" | "target">,
  perches: readonly [Perch, ...Perch[]],
  current: { perch: Perch; x: number } | null,
  random = Math.random,
): { perch: Perch; x: number } {
  const matching = perches.filter(({ own }) => target === "any" || own === (target === "owner"));
  const pool = matching.length > 0 ? matching : perches;
  const fits = current !== null && (matching.length === 0 || matching.includes(current.perch));
  const stays = fits && random() < STAY_SHARE;
  const perch = stays ? current.perch : pool[Math.floor(random() * pool.length)]!;
  const { left, right } = perch;
  // a walk leads to the farther end of the edge
  if (pose === "walk" && current?.perch === perch) {
    return { perch, x: current.x < (left + right) / 2 ? right : left };
  }
  return { perch, x: left + random() * (right - left) };
}
