/** Notification sounds: the sheet that one chooses from, and the pages of their packs. */
import { lazy } from "react";
import { lazySheet } from "@/platform/lazy";
import type { SoundPickerProps } from "./SoundPicker";

export { countSounds, tellSoundsChanged } from "./packs";
export { usePlayedSound } from "./preview";
export type { SoundPickerProps } from "./SoundPicker";

export const SoundPicker = lazySheet<SoundPickerProps>(() => import("./SoundPicker"));
/** The page /profile/soundpacks. */
export const ProfileSoundPacks = lazy(() => import("./ProfileSoundPacks"));
/** The page /profile/soundpacks/new. */
export const SoundPackNew = lazy(() => import("./SoundPackNew"));
/** The page /sp/:id. */
export const SoundPackPage = lazy(() => import("./SoundPackPage"));
