export { ACTIVITY_PHRASES, activityText, pickActivityPhrase } from "./phrases";
export { sendActivity } from "./sending";
export {
  type ActivityEntry,
  type ActivityKind,
  ingestActivity,
  useActivityLookup,
  useChatActivity,
} from "./store";
