import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { type Section, setSectionVisible } from "@/stores/settings";
import { chatKindOf, openChat } from "./state";

/** Hides a section, closes it where it is open, and says where it can be found again; false when it is still shown. */
export async function hideSection(section: Section): Promise<boolean> {
  if (!(await setSectionVisible(section, false))) {
    toast.error(translate("Не получилось"));
    return false;
  }
  const open = openChat.get();
  if (open && (open.kind ?? chatKindOf(open.id)) === section) openChat.set(null);
  toast(translate("Скрыто. Вернуть можно в «Профиль» → «Внешний вид» → «Разделы»"));
  return true;
}
