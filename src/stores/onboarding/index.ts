export {
  disableEmailPrompt,
  isOnboarded,
  markEmailPromptShown,
  markOnboarded,
  resetEmailPrompt,
  shouldPromptEmail,
} from "./flags";
export { applyPendingAura, setPendingAura } from "./pending-aura";
