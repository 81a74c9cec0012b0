/*
 * Words and carries out the hiding of a list section; the menu and any opened row close first,
 * without waiting for the store.
 */
import { translate } from "@/platform/i18n";
import { hideSection as hide } from "@/stores/chats";
import type { ListState, SectionKind } from "./list-state";

export const hideLabel = (section: SectionKind): string =>
  section === "wall" ? translate("Скрыть Стену") : translate("Скрыть «Долгий ящик»");

export async function hideSection(list: ListState, section: SectionKind): Promise<void> {
  list.menu.set(null);
  list.openRow.set(null);
  await hide(section);
}
