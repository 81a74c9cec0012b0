/*
 * Notes that stand in for messages or lie above them, driven by the chat's list and the state of
 * its loader. `EmptyNote` doesn't look whether the list has rows, so it may be mounted only when
 * there are none to draw. `SearchNote` can stay mounted, as it draws nothing without a search.
 */
import { useState } from "react";
import { Button, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { conversationOf, loaderOf } from "@/stores/conversation";

/** What stands in the place of messages: that they are coming, that there are none, or that they can't be had. */
export function EmptyNote({ chatId }: { chatId: string }) {
  const t = useT();
  // An empty list counts as known; null means that nothing has been loaded yet.
  const isKnown = useStore(conversationOf(chatId).list, (list) => list !== null);
  const { first } = useStore(loaderOf(chatId).state);
  const [isBusy, setBusy] = useState(false);
  const retry = async () => {
    setBusy(true);
    await loaderOf(chatId).syncNewMessages();
    setBusy(false);
  };
  // A failed first load goes on to the note below even without a list, or the spinner would hide
  // the button to try again.
  if (!isKnown && first !== "failed") {
    // fades in late: most chats are loaded before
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
  // The note covers the whole feed but lets touches through; the button alone takes them back.
  return (
    <div className="pointer-events-none absolute inset-0 grid place-items-center px-6">
      {first === "failed" ? (
        <div className="grid justify-items-center gap-3 rounded-card bg-card p-5 text-center text-small">
          {t("Не удалось загрузить сообщения")}
          <Button size="small" busy={isBusy} onClick={() => void retry()} className="pointer-events-auto">
            {t("Повторить")}
          </Button>
        </div>
      ) : (
        <p className="rounded-pill bg-card px-4 py-2 text-center text-small">{t("Сообщений пока нет")}</p>
      )}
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
