/*
 * Chooses an emoji's movement and sparks from its code. The code becomes characters, and these
 * lead to up to three names: the emoji itself, its Unicode subgroup and its group. Both tables are
 * searched with those names, the most exact first. The names are read from emojibase-data on the
 * first call and kept in memory afterwards.
 */
import { createRequire } from "node:module";
import type { Motion } from "./lottie";
import { MOTIONS, SPARKS } from "./motions";

/**
 * Single emoji, then Unicode's subgroups and groups: what fits first holds, so that a new emoji moves like its
 * neighbours.
 */
const KINDS: ReadonlyArray<readonly [kind: keyof typeof MOTIONS, names: string]> = [
  ["laugh", "😆 😅 🤣 😂 😹 🤪"],
  ["shiver", "😱 🥶 😬 🤯 ⏰"],
  ["pop", "⭐ 🌟 💯 💥 💫"],
  ["clap", "hands"],
  ["nudge", "👍 👎 hand-single-finger arrow body-parts hand-fingers-partial av-symbol"],
  ["wave", "hand-fingers-open hand-fingers-closed hand-prop flags"],
  ["droop", "face-sleepy face-unwell face-concerned"],
  ["shiver", "face-negative warning emotion"],
  ["beat", "heart"],
  ["sway", "plant-flower plant-other"],
  ["swim", "animal-marine transport-water animal-bug"],
  ["fly", "transport-air"],
  ["drive", "transport-ground"],
  ["bounce", "sport"],
  ["ring", "time hotel clothing sound music musical-instrument phone light-video game"],
  ["jump", "smileys-emotion people-body animals-nature"],
  ["jelly", "food-drink"],
  ["sway", "travel-places"],
  ["pop", "activities objects symbols"],
];

/**
 * Searched apart from the movement, so 💯 both pops and throws stars. Emoji without a row here get
 * no sparks.
 */
const SPARKS_FOR: ReadonlyArray<readonly [sparks: keyof typeof SPARKS, names: string]> = [
  ["confetti", "event 🥳"],
  ["stars", "award-medal ⭐ 🌟 🤩 💯 💎"],
  ["hearts", "heart 🥰 😍 😘 😻"],
];

interface UnicodeNames {
  groups: Array<{ key: string; order: number }>;
  subgroups: Array<{ key: string; order: number }>;
}
interface UnicodeEmoji {
  emoji: string;
  group?: number;
  subgroup?: number;
}

/**
 * Drops the variation selector and skin tones, so that 👍🏻 and 👍 share one entry. Emoji in the
 * tables must be written without them too, or they never match.
 */
const bare = (emoji: string): string => emoji.replace(/[\uFE0F\p{Emoji_Modifier}]/gu, "");

let namesByEmoji: Map<string, readonly string[]> | undefined;

/** What the table above may call an emoji. */
function readNames(): Map<string, readonly string[]> {
  const require = createRequire(import.meta.url);
  const { groups, subgroups }: UnicodeNames = require("emojibase-data/en/messages.json");
  const all: UnicodeEmoji[] = require("emojibase-data/en/data.json");
  // A missing group or subgroup becomes an empty name, which matches no row.
  return new Map(
    all.map(({ emoji, group, subgroup }) => [
      bare(emoji),
      [
        bare(emoji),
        subgroups.find(({ order }) => order === subgroup)?.key ?? "",
        groups.find(({ order }) => order === group)?.key ?? "",
      ],
    ]),
  );
}

/** The row for the most exact of the names. */
function pick<T extends string>(
  table: ReadonlyArray<readonly [what: T, names: string]>,
  names: readonly string[],
): T | undefined {
  // Names form the outer loop, so exactness counts before row order: 👋 waves by its subgroup and
  // never reaches the jump of its group. Whole words are compared, and for one name the upper row
  // wins.
  for (const name of names) {
    const row = table.find(([, listed]) => listed.split(" ").includes(name));
    if (row) return row[0];
  }
}

/** How the emoji with this code moves. */
export function motionOf(code: string): Motion {
  namesByEmoji ??= readNames();
  // "1f44d_1f3fb" becomes 👍🏻, is found as 👍 and nudges. A part that isn't hexadecimal makes
  // fromCodePoint throw a RangeError.
  const emoji = String.fromCodePoint(...code.split("_").map((point) => Number.parseInt(point, 16)));
  const names = namesByEmoji.get(bare(emoji)) ?? [];
  const sparks = pick(SPARKS_FOR, names);
  // Emoji unknown to the data have no names and simply pop. The spread makes a new object, so
  // adding sparks leaves the shared MOTIONS entry as it was.
  return { ...MOTIONS[pick(KINDS, names) ?? "pop"], ...(sparks && { sparks: SPARKS[sparks] }) };
}
