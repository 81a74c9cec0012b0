/*
 * Turns a pet's mood into its badge and its pose. Both come from one table through `lookOf`, but
 * at night, by the device's own clock, sleep takes the place of the table's pose for the moods in
 * a short list. Moods come as plain strings, and one that the table lacks looks content.
 */
import type { PetMood, PetSex } from "@/server/api/records";
import { bySex } from "./texts";

interface MoodLook {
  /** Source texts, the male form first. */
  label: [male: string, female: string];
  color: string;
  /** How the pet rests in this mood. */
  pose: string;
}

const WELL = "hsl(var(--pet))";

const MOODS: Record<PetMood, MoodLook> = {
  happy: { label: ["Счастлив", "Счастлива"], color: WELL, pose: "purr" },
  content: { label: ["Доволен", "Довольна"], color: WELL, pose: "sit" },
  bored: { label: ["Скучает", "Скучает"], color: "#C9A227", pose: "lie" },
  hungry: { label: ["Голоден", "Голодна"], color: "#E08A2E", pose: "sad" },
  lonely: { label: ["Обиделся", "Обиделась"], color: "#D9733B", pose: "sulk" },
  sad: { label: ["Грустит", "Грустит"], color: "#C8553D", pose: "sad" },
  sick: { label: ["Приболел", "Приболела"], color: "#B23A48", pose: "sick" },
  overfed: { label: ["Объелся", "Объелась"], color: "#8E7CC3", pose: "belly" },
};

/**
 * Own keys only: "toString" would find an inherited function, without a label for `petMoodBadge`
 * to spread.
 */
const lookOf = (mood: string): MoodLook =>
  Object.hasOwn(MOODS, mood) ? MOODS[mood as PetMood] : MOODS.content;

/** The label is a source text. */
export function petMoodBadge(mood: string, sex: PetSex | ""): { label: string; color: string } {
  const { label, color } = lookOf(mood);
  return { label: bySex(sex, ...label), color };
}

/** Pets that lack nothing sleep then. */
export function isPetNight(time = new Date()): boolean {
  const hour = time.getHours();
  // The night runs over midnight, hence `||`: 23 and 6 belong to it, 7 doesn't.
  return hour >= 23 || hour < 7;
}

const SLEEPS_AT_NIGHT = ["happy", "content", "bored"];

export const sleepsNow = (mood: string, time?: Date): boolean =>
  SLEEPS_AT_NIGHT.includes(mood) && isPetNight(time);

export const poseForMood = (mood: string, time?: Date): string =>
  sleepsNow(mood, time) ? "sleep" : lookOf(mood).pose;
