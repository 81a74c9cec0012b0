import { Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { conversationOf, loaderOf } from "@/stores/conversation";

/** What stands in the place of messages: that they are coming, that there are none, or that they can't be had. */
export function EmptyNote({ chatId }: { chatId: string }) {
  const t = useT();
  const isKnown = useStore(conversationOf(chatId).list, (list) => list !== null);
  const { first } = useStore(loaderOf(chatId).state);
  if (!isKnown && first !== "failed") {
    // most chats are there before it shows
    return (
      <p
        role="status"
        aria-label={t("Загрузка…")}
        className="pointer-events-none absolute inset-0 grid place-items-center text-primary transition-opacity delay-500 starting:opacity-0"
      >
        <Spinner />
      </p>
    );
  }
  return (
    <div className="pointer-events-none absolute inset-0 grid place-items-center px-6">
      <p className="rounded-pill bg-card px-4 py-2 text-center text-small">
        {t(first === "failed" ? "Не удалось загрузить сообщения" : "Сообщений пока нет")}
      </p>
    </div>
  );
}

/** A jump is looking for its message. */
export function SearchNote({ chatId }: { chatId: string }) {
  const t = useT();
  const searching = useStore(loaderOf(chatId).state, (loading) => loading.searching);
  if (!searching) return null;
  return (
    <p
      role="status"
      className="lift-1 absolute inset-x-0 top-[calc(var(--glass-h,0px)+var(--player-h,0px)+0.5rem)] z-10 mx-auto flex w-fit items-center gap-2 rounded-pill bg-card px-4 py-2 text-small"
    >
      <Spinner /> {t("Ищем сообщение…")}
    </p>
  );
}
