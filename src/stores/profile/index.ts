export {
  type ChangeOptions,
  type ChangeOutcome,
  changeProfile,
  changeSetting,
  saveProfile,
} from "./changing";
export { auraColor, type CompleteProfile, completeProfile, DEFAULT_AURA_COLOR } from "./complete";
export { isProfileFresh, loadOwnProfile, onProfileLoaded } from "./loading";
export { changePicture, type ProfilePicture, removeCover, uploadingPicture } from "./pictures";
export { ownProfile, patchOwnProfile, useOwnProfile } from "./record";
