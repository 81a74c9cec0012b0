/** Notification sounds: the sheet that one chooses from, and the pages of their packs. */
import { lazyScreen } from "@/components/kit";
import { lazySheet } from "@/platform/lazy";
import type { SoundPickerProps } from "./SoundPicker";

export { countSounds, tellSoundsChanged } from "./packs";
export { usePlayedSound } from "./preview";

export const SoundPicker = lazySheet<SoundPickerProps>(() => import("./SoundPicker"));
/** The page /profile/soundpacks. */
export const ProfileSoundPacks = lazyScreen(() => import("./ProfileSoundPacks"));
/** The page /profile/soundpacks/new. */
export const SoundPackNew = lazyScreen(() => import("./SoundPackNew"));
/** The page /sp/:id. */
export const SoundPackPage = lazyScreen(() => import("./SoundPackPage"));
