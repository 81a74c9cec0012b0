/*
 * Provides the two views that fill the list while there are no chats: an invitation to share the
 * user's profile link, and shimmering placeholder rows for the time of loading.
 */
import { Button } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { shareProfileLink } from "@/platform/links";
import { toast } from "@/platform/toast";

/** For somebody who has no chats yet. */
export function EmptyList({ username }: { username: string | undefined }) {
  const t = useT();
  const invite = async (name: string) => {
    // Two outcomes lead to a message, and any other one passes silently. A copied link needs the
    // hint because nothing else on the page shows that it was copied.
    const outcome = await shareProfileLink(name);
    if (outcome === "copied") toast(t("Ссылка на профиль скопирована — отправьте её друзьям"));
    if (outcome === "error") toast.error(t("Не удалось поделиться"));
  };
  return (
    <div className="flex flex-col items-center gap-4 px-8 py-12 text-center">
      <p className="text-muted-foreground">{t("Нет чатов. Создайте первый чат!")}</p>
      <Button disabled={!username} onClick={() => username && void invite(username)}>
        {t("Пригласить друзей")}
      </Button>
    </div>
  );
}

/**
 * One entry for each placeholder row, so six are drawn. Widths repeat and can't serve as keys; the
 * index can, since the order is fixed.
 */
const WIDTHS = ["w-2/5", "w-1/3", "w-1/2", "w-1/4", "w-2/5", "w-1/3"];

/** In place of the chats until the first list is there. */
export function LoadingRows() {
  const t = useT();
  return (
    <div role="status" aria-label={t("Загрузка…")}>
      {WIDTHS.map((width, at) => (
        <div key={at} className="flex h-19 items-center gap-3 px-4 wide:h-15">
          <span className="shimmer size-10 shrink-0 rounded-avatar" />
          <span className="grid flex-1 gap-2">
            <span className={`shimmer block h-3.5 rounded-pill ${width}`} />
            <span className="shimmer block h-3 w-4/5 rounded-pill" />
          </span>
        </div>
      ))}
    </div>
  );
}
