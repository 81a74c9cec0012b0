import type { ProfileRecord } from "@/server/api/records";
import { readSetting, writeSetting } from "./device";
import { asReactionPick, chosenQuickReaction, isSameReactionPick, setQuickReaction } from "./reactions";
import { isUnderWay } from "./turns";

/** Takes over what the account knows of this device's settings; for every freshly loaded own record. */
export function adoptProfileSettings(profile: ProfileRecord | null | undefined): void {
  if (!profile) return;
  const { aura_anim: auraAnimation } = profile;
  if (typeof auraAnimation === "boolean" && auraAnimation !== readSetting("aura_anim")) {
    writeSetting("aura_anim", auraAnimation);
  }
  // a choice that is still on its way is newer than any record
  if (!("quick_reaction" in profile) || isUnderWay("quick_reaction")) return;
  const pick = asReactionPick(profile.quick_reaction);
  if (!isSameReactionPick(pick, chosenQuickReaction())) setQuickReaction(pick, { sync: false });
}
