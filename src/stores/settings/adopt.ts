/*
 * Copies the aura switch and the quick reaction from a loaded own record to this device, writing
 * only what differs, so equal values raise no event.
 */
import type { ProfileRecord } from "@/server/api/records";
import { onProfileLoaded } from "@/stores/profile";
import { readSetting, writeSetting } from "./device";
import { asReactionPick, chosenQuickReaction, isSameReactionPick, setQuickReaction } from "./reactions";

/** Takes over what the account knows of this device's settings; for every freshly loaded own record. */
export function adoptProfileSettings(profile: ProfileRecord | null | undefined): void {
  if (!profile) return;
  const { aura_anim: auraAnimation } = profile;
  if (typeof auraAnimation === "boolean" && auraAnimation !== readSetting("aura_anim")) {
    writeSetting("aura_anim", auraAnimation);
  }
  // A missing field leaves the choice alone, while null clears it.
  if (!("quick_reaction" in profile)) return;
  const pick = asReactionPick(profile.quick_reaction);
  // Syncing would send the account its own value back.
  if (!isSameReactionPick(pick, chosenQuickReaction())) setQuickReaction(pick, { sync: false });
}

onProfileLoaded(adoptProfileSettings);
