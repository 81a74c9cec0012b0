export { type ChangeOptions, type ChangeOutcome, changeProfile, saveProfile } from "./changing";
export { auraColor, type CompleteProfile, completeProfile, DEFAULT_AURA_COLOR } from "./complete";
export { loadOwnProfile, onProfileLoaded } from "./loading";
export { ownProfile, patchOwnProfile, useOwnProfile } from "./record";
