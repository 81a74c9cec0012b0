import { useT } from "@/platform/i18n";
import { Button } from "./Button";
import { Spinner } from "./Spinner";

/** Says that a part's code can't be loaded. It is still being tried; after an update only a reload can help. */
export function MissingPart() {
  const t = useT();
  return (
    <div className="grid h-full place-content-center justify-items-center gap-5 p-6 text-center">
      <Spinner className="text-primary" />
      <p role="status">{t("Не удалось загрузить")}</p>
      <Button onClick={() => location.reload()}>{t("Перезагрузить")}</Button>
    </div>
  );
}
