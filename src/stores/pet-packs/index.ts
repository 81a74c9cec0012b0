/** What each species of pets looks, sounds and is called like. Not part of the first download: only screens with pets use it. */
export { filterPetLayers, recolorPetAnimation, resolvePetAccessories } from "./looks";
export { isPetNight, petMoodBadge, poseForMood, sleepsNow } from "./moods";
export {
  getLoadedPetPack,
  type LoadedPose,
  loadPetPack,
  loadPetPose,
  PET_SPECIES,
  type PetLook,
} from "./packs";
export type { PetAccessory, PetCoat, PetPack, PetPose, PetPoseChoice } from "./records";
export { petBuzz, playPetTapSound } from "./sounds";
export { petSwatchColors, petSwatchKeys } from "./swatches";
export { bySex, localText, petDefaultName, petDisplayName, petText } from "./texts";
