export { adoptProfileSettings } from "./adopt";
export { readSetting, useSetting, writeSetting } from "./device";
export {
  DEFAULT_QUICK_REACTION,
  EXTRA_REACTIONS,
  getQuickReaction,
  REACTIONS,
  reactionKey,
  reactionLabel,
  setQuickReaction,
  useQuickReaction,
} from "./reactions";
export { type Section, setSectionVisible, useSections } from "./sections";
