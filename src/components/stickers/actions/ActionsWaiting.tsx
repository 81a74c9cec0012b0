import { useT } from "@/platform/i18n";

/** In place of the actions until they are there. */
export function ActionsWaiting() {
  const t = useT();
  return <p className="py-10 text-center text-row text-muted-foreground">{t("Загрузка…")}</p>;
}
