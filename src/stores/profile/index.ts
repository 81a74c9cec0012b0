export { auraColor, DEFAULT_AURA_COLOR } from "./aura";
export { type ChangeOutcome, changeProfile, changeSetting, saveProfile } from "./changing";
export { isProfileFresh, loadOwnProfile, onProfileLoaded } from "./loading";
export { changePicture, type ProfilePicture, removeCover, uploadingPicture } from "./pictures";
export { ownProfile, patchOwnProfile, useOwnProfile } from "./record";
