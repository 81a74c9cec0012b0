import { useT } from "@/platform/i18n";
import { Button } from "./Button";
import { Spinner } from "./Spinner";

/** Says that a part's code doesn't come. It is being asked for; after an update only a new page can have it. */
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
