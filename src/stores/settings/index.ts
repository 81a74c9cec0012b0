export { adoptProfileSettings } from "./adopt";
export { readSetting, useSetting, writeSetting } from "./device";
export {
  auraColor,
  type ChangeOptions,
  type CompleteProfile,
  changeProfile,
  completeProfile,
  DEFAULT_AURA_COLOR,
  useOwnProfile,
  withNewerChanges,
} from "./profile";
export {
  DEFAULT_QUICK_REACTION,
  EXTRA_REACTIONS,
  getQuickReaction,
  REACTIONS,
  type ReactionOption,
  reactionKey,
  reactionLabel,
  setQuickReaction,
  useQuickReaction,
} from "./reactions";
export { type Section, type SectionFlags, setSectionVisible, useSections } from "./sections";
export { inTurn } from "./turns";
