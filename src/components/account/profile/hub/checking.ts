import { config } from "@/platform/config";
import { isIos, isStoreBuild, openExternalLink } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import {
  type AppUpdateOffer,
  findAppUpdate,
  installAppUpdate,
  openDownload,
  updateErrorText,
} from "@/stores/updates";

/** Long enough to write down where the installer lies. */
const FAILURE_MS = 12_000;

async function install(offer: AppUpdateOffer): Promise<void> {
  const { version } = offer;
  const result = await installAppUpdate(offer);
  switch (result.result) {
    case "installer":
      toast.success(translate("Версия {version}: установщик запущен", { version }));
      break;
    case "restart":
      toast.success(translate("Версия {version} установлена — перезапускаюсь", { version }));
      break;
    case "cancelled":
      toast(translate("Установка отменена"));
      break;
    case "error":
      toast.error(updateErrorText(result), { duration: FAILURE_MS });
      break;
    default:
      // a browser opens nothing by itself when the answer took too long after the tap
      toast.success(translate("Доступна версия {version} — открываю загрузку", { version }), {
        duration: FAILURE_MS,
        action: { label: translate("Скачать"), onClick: () => openDownload(offer) },
      });
  }
}

/** Looks for a newer version, and gets it; says what came of it. */
export async function updateApp(): Promise<void> {
  if (isStoreBuild()) {
    openExternalLink(config.storePageUrl);
    return;
  }
  try {
    const offer = await findAppUpdate();
    if (offer) await install(offer);
    else if (isIos()) {
      toast.success(translate("Установлена последняя версия. Обновления для iOS приходят через TestFlight"));
    } else toast.success(translate("Установлена последняя версия"));
  } catch {
    toast.error(translate("Не удалось проверить обновления"));
  }
}
