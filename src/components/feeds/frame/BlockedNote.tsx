import { useState } from "react";
import { Button } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { changeBlock } from "@/stores/blocked";

/** Shown for a channel whose posts are all by blocked people: it would look empty. Offers to unblock them. */
export function BlockedNote({ authorIds, className }: { authorIds: readonly string[]; className: string }) {
  const t = useT();
  const [isBusy, setBusy] = useState(false);
  const unblock = async () => {
    setBusy(true);
    try {
      for (const id of authorIds) await changeBlock(id, false);
    } catch {
      toast.error(t("Не удалось разблокировать"));
      setBusy(false);
    }
  };
  return (
    <div className={className}>
      <p>{t("Посты скрыты: вы заблокировали их автора")}</p>
      <Button variant="secondary" size="small" busy={isBusy} onClick={() => void unblock()} className="mt-3">
        {t("Разблокировать")}
      </Button>
    </div>
  );
}
