/*
 * Shows a conversation's pinned message above the feed, with one button that jumps to it and one
 * that unpins it. The message comes from the conversation record, its author from the loaded rows
 * or, failing that, from a request. Until the author is known, a neutral label stands in for the
 * text if the user has blocked anyone.
 */
import { Pin, X } from "lucide-react";
import { use, useEffect, useState } from "react";
import { RowContext } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { classes, IconButton, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import type { ReplyRef } from "@/server/api/records";
import { useBlockedUsers } from "@/stores/blocked";
import { localisePreview } from "@/stores/chats";
import { askAuthor, authorOf, loaderOf, pinMessage } from "@/stores/conversation";

/** Under whatever floats below the header. */
const BELOW_BARS = "calc(var(--player-h, 0px) + var(--call-h, 0px))";

/**
 * Null both while there is no record and when nothing is pinned.
 */
export const usePinnedMessage = ({ conversation }: WindowState) =>
  useStore(conversation.record, (record) => record?.pinned_message ?? null);

/** Hides a blocked person's words. The record names no author: the loaded message does, else the server. */
function usePinnedText({ chatId, conversation }: WindowState, { id, preview }: ReplyRef): string {
  const t = useT();
  const blocked = useBlockedUsers();
  // The selector ignores its argument and looks the row up through the conversation; subscribing
  // to the list makes it run again when messages load.
  const held = useStore(conversation.list, () => {
    const row = conversation.rowOf(conversation.keyOf(id) ?? "");
    return row && authorOf(row);
  });
  // The answer is kept with its message id, so after another message is pinned the old author
  // doesn't count for it.
  const [asked, setAsked] = useState<{ id: string; author?: string } | null>(null);
  // With nobody blocked, or with the row loaded, no request is made.
  const isUnknown = blocked.size > 0 && !held && asked?.id !== id;
  useEffect(() => {
    if (!isUnknown) return;
    let isWanted = true;
    askAuthor(chatId, id).then(
      (author) => isWanted && setAsked({ id, author }),
      () => {}, // the bar shows no text until the chat is opened again
    );
    // An answer that arrives after the pin has changed or the bar has gone is dropped.
    return () => {
      isWanted = false;
    };
  }, [isUnknown, chatId, id]);
  if (isUnknown) return t("Сообщение");
  // An author found in the loaded row goes before the one asked for.
  return blocked.has(held ?? asked?.author ?? "") ? t("Сообщение скрыто") : localisePreview(preview);
}

/**
 * A component of its own, because `PinnedBar` returns early without a message and a hook can't be
 * called after that.
 */
const PinnedText = ({ state, message }: { state: WindowState; message: ReplyRef }) => (
  <span className="block truncate text-small">{usePinnedText(state, message)}</span>
);

/** The pinned message above the feed: a floating card in the soft look, else a strip of its own. */
export function PinnedBar({ state }: { state: WindowState }) {
  const t = useT();
  const { isSoft } = use(RowContext);
  const { chatId, feed } = state;
  const searching = useStore(loaderOf(chatId).state, (loading) => loading.searching);
  const [isBusy, setBusy] = useState(false);
  const pinnedMessage = usePinnedMessage(state);
  if (!pinnedMessage) return null;
  const unpin = async () => {
    setBusy(true);
    try {
      await pinMessage(chatId, pinnedMessage.id, false);
      toast.success(t("Откреплено"));
    } catch (error) {
      toastFailure(error, "Не удалось");
    }
    // Reached after a failure too, since the catch doesn't rethrow: the button can be pressed
    // again.
    setBusy(false);
  };
  // Without a sender name the filter drops the empty part, so no separator is left hanging.
  const title = isSoft
    ? t("Закреплённое сообщение")
    : [t("Закреплено"), pinnedMessage.sender_username].filter(Boolean).join(" · ");
  return (
    <section
      aria-label={t("Закреплённое сообщение")}
      style={isSoft ? { top: `calc(var(--glass-h, 0px) + ${BELOW_BARS} + 4px)` } : { marginTop: BELOW_BARS }}
      className={classes(
        "z-10 flex h-[3rem] shrink-0 items-center gap-3",
        isSoft
          ? "lift-1 absolute inset-x-[17px] rounded-card bg-card pr-1 pl-3"
          : "border-b border-border bg-background pr-3 pl-4 wide:pl-6",
      )}
    >
      {isSoft ? (
        <span aria-hidden="true" className="grid gap-0.5">
          {["first", "second", "third"].map((dash) => (
            <span key={dash} className="h-2 w-0.5 rounded-pill bg-primary" />
          ))}
        </span>
      ) : (
        <Pin size={18} className="shrink-0 text-primary" />
      )}
      <button
        type="button"
        disabled={searching}
        onClick={() => feed.current?.jumpToMessage(pinnedMessage.id)}
        className="min-w-0 flex-1 text-left"
      >
        <span className="block truncate text-small font-semibold text-primary">{title}</span>
        <PinnedText state={state} message={pinnedMessage} />
      </button>
      <IconButton label={t("Открепить")} disabled={isBusy} onClick={() => void unpin()}>
        {isSoft ? <MaskIcon name="pinnedRight" size={20} /> : <X size={18} />}
      </IconButton>
    </section>
  );
}
