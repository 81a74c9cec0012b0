/*
 * Asks the server to keep a picture and reports the outcome in a toast. One that was already kept
 * also counts as success, and a failure is caught here, so callers needn't handle it.
 */
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";

/** Adds a message's picture to the reader's own. */
export async function saveViewedImage(messageId: string): Promise<void> {
  try {
    const { already } = await api.addSavedImage(messageId);
    toast.success(translate(already ? "Уже в сохранёнках" : "Добавлено в сохранёнки"), {
      description: translate(
        "Сохранёнки лежат в профиле — кому они видны, настраивается в разделе «Конфиденциальность»",
      ),
    });
  } catch (error) {
    toastFailure(error, "Не удалось сохранить");
  }
}
