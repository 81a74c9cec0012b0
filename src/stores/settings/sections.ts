import type { ProfileRecord } from "@/server/api/records";
import { changeProfile, useOwnProfile } from "@/stores/profile";

/** Parts of the client that a user can hide. */
export type Section = "wall" | "ideabox";
type SectionFlags = Record<Section, boolean>;

const FIELDS = { wall: "wall_enabled", ideabox: "ideabox_enabled" } as const satisfies Record<
  Section,
  keyof ProfileRecord
>;

/** Which sections are shown: all that aren't switched off. */
export function useSections(): SectionFlags {
  const profile = useOwnProfile();
  return { wall: profile?.wall_enabled !== false, ideabox: profile?.ideabox_enabled !== false };
}

/** Shows or hides a section at once; false when the server refused and it is back as it was. */
export async function setSectionVisible(section: Section, visible: boolean): Promise<boolean> {
  return (await changeProfile(FIELDS[section], visible, { tellScreens: true })) !== "refused";
}
