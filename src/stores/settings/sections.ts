import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ProfileRecord } from "@/server/api/records";
import { changeProfile, useOwnProfile } from "./profile";

/** Parts of the client that a user can hide. */
export type Section = "wall" | "ideabox";
export type SectionFlags = Record<Section, boolean>;

const FIELDS = { wall: "wall_enabled", ideabox: "ideabox_enabled" } as const satisfies Record<
  Section,
  keyof ProfileRecord
>;

/** Which sections are shown: all that aren't switched off. */
export function useSections(): SectionFlags {
  const profile = useOwnProfile();
  return { wall: profile?.wall_enabled !== false, ideabox: profile?.ideabox_enabled !== false };
}

/** Shows or hides a section at once; false when the server didn't take it and it is back as it was. */
export function setSectionVisible(section: Section, visible: boolean): Promise<boolean> {
  return changeProfile(FIELDS[section], visible, { tellScreens: true });
}

/** Hides it and says where it can be found again; false when it is still shown. */
export async function hideSection(section: Section): Promise<boolean> {
  const isHidden = await setSectionVisible(section, false);
  if (isHidden) toast(translate("Скрыто. Вернуть можно в «Профиль» → «Внешний вид» → «Разделы»"));
  else toast.error(translate("Не получилось"));
  return isHidden;
}
