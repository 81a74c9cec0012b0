/** The score that people raise for each other: its place in a profile, its history, its levels. */
import { lazyScreen } from "@/components/kit";
import { lazyPart } from "@/platform/lazy";
import { VibometerPlace } from "./VibometerPlace";

export const Vibometer = lazyPart(() => import("./Vibometer"), VibometerPlace);
/** /profile/vibe */
export const ProfileVibeHistory = lazyScreen(() => import("./ProfileVibeHistory"));
/** /profile/vibe-levels */
export const ProfileVibeLevels = lazyScreen(() => import("./ProfileVibeLevels"));
