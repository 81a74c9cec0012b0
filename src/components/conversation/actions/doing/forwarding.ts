/*
 * Passes messages on to picked chats, to the saved chat or, as text, out of the client. Both ways
 * inside the client first widen the keys to whole albums, drop what is still being sent and put
 * the rest in the chat's order. The selection ends only after a success, so a failed attempt can
 * be repeated with the same messages.
 */
import type { WindowState } from "@/components/conversation/state";
import type { PickedTarget } from "@/components/sharing/chat-picker";
import { translate } from "@/platform/i18n";
import { repeatable } from "@/platform/ids";
import { shareText } from "@/platform/links";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import { loadSavedChat, savedChat } from "@/stores/chats";
import { loaderOf, type Row } from "@/stores/conversation";
import { forwardToChats, type SendOnce } from "@/stores/forwarding";
import { countRows, rowsInOrder, withAlbums } from "./reading";
import { endSelection } from "./selecting";

/** Without messages that are still being sent: the server can't forward those. */
export const sentRows = (state: WindowState, keys: Iterable<string>): Row[] =>
  rowsInOrder(state, keys).filter(({ delivery }) => !delivery);

/** The messages with the rest of their albums. `n` counts an album as one. */
function wholeRows(state: WindowState, keys: Iterable<string>, isAlone = false): { rows: Row[]; n: number } {
  // Albums are filled up before the filter, so an unsent picture of an album is left out while its
  // sent ones go.
  const rows = sentRows(state, isAlone ? keys : withAlbums(state, keys));
  return { rows, n: countRows(rows) };
}

/**
 * Needs at least one row; both callers return early when there is none.
 */
const forwardRows = (rows: readonly Row[], chatId: string, clientId: string): Promise<unknown> => {
  const [first, ...others] = rows.map(({ id }) => id);
  return others.length > 0
    ? api.forwardMany([first!, ...others], chatId, clientId)
    : api.forwardMessage(first!, chatId, clientId);
};

const savedText = (n: number): string =>
  n > 1 ? translate("В избранное: {n}", { n }) : translate("Добавлено в избранное");

/** True when at least one chat has got them. */
export async function forwardToPicked(
  state: WindowState,
  { keys, isAlone }: { keys: readonly string[]; isAlone?: boolean },
  targets: readonly PickedTarget[],
  comment: string,
  sendOnce: SendOnce,
): Promise<boolean> {
  // Three pictures of one album give three rows but n = 1, so the toast speaks of one message.
  const { rows, n } = wholeRows(state, keys, isAlone);
  // deleted meanwhile
  if (n === 0) return true;
  const isReached = await forwardToChats(
    targets,
    comment,
    (chatId, clientId) => forwardRows(rows, chatId, clientId),
    ({ kind, title: label }) => {
      if (kind === "saved") return savedText(n);
      return n > 1
        ? translate("Переслано {n}: {label}", { n, label })
        : translate("Переслано: {label}", { label });
    },
    sendOnce,
  );
  if (isReached) endSelection(state);
  return isReached;
}

/**
 * Shared by all calls, so it outlives a single attempt.
 */
const repeat = repeatable();

export async function addToSaved(state: WindowState, keys: Iterable<string>): Promise<void> {
  const { rows, n } = wholeRows(state, keys);
  if (n === 0) return;
  // A failed load becomes null and ends in the same toast as a saved chat without an id.
  const saved = savedChat.get() ?? (await loadSavedChat().catch(() => null));
  if (!saved?.id) {
    toast.error(translate("Избранное недоступно"));
    return;
  }
  try {
    // Rows m, n and o give "m,n,o". The rows are in the chat's order, so the order of picking
    // doesn't change this string.
    const what = rows.map(({ id }) => id).join();
    await repeat(what, (clientId) => forwardRows(rows, saved.id, clientId));
    toast.success(savedText(n));
    endSelection(state);
    // With the saved chat itself open, the new copies belong in this very feed, so it is synced.
    if (saved.id === state.chatId) void loaderOf(saved.id).syncNewMessages();
  } catch (error) {
    toastFailure(error, "Не удалось переслать");
  }
}

/** Through the system's own sheet; where there is none, the text can be pasted anywhere. */
export async function shareOutside(text: string): Promise<void> {
  // Outcomes other than these two show no toast.
  const outcome = await shareText(text);
  if (outcome === "copied") toast.success(translate("Текст скопирован"));
  if (outcome === "error") toast.error(translate("Не удалось поделиться"));
}
