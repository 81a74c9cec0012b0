/** The score that people raise for each other: its place in a profile, its history, its levels. */
import { lazy } from "react";
import { lazyPart } from "@/platform/lazy";
import { VibometerPlace } from "./VibometerPlace";

export const Vibometer = lazyPart(() => import("./Vibometer"), VibometerPlace);
/** /profile/vibe */
export const ProfileVibeHistory = lazy(() => import("./ProfileVibeHistory"));
/** /profile/vibe-levels */
export const ProfileVibeLevels = lazy(() => import("./ProfileVibeLevels"));
