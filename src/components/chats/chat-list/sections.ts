import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { setSectionVisible } from "@/stores/settings";
import type { ListState, SectionKind } from "./list-state";

export const hideLabel = (section: SectionKind): string =>
  section === "wall" ? translate("Скрыть Стену") : translate("Скрыть «Долгий ящик»");

export async function hideSection(list: ListState, section: SectionKind): Promise<void> {
  list.menu.set(null);
  list.openRow.set(null);
  if (await setSectionVisible(section, false)) {
    toast(translate("Скрыто. Вернуть можно в «Профиль» → «Внешний вид» → «Разделы»"));
  } else toast.error(translate("Не получилось"));
}
