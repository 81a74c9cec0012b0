/** Passing something on to several chats, with one summary at the end. */
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { SendOnce } from "./once";

export { type SendOnce, sendingOnce } from "./once";

interface Target {
  /** The chat's. */
  id: string;
  title: string;
}

const reasonOf = (error: unknown): string =>
  (error instanceof Error && error.message) || translate("Не удалось переслать");

/**
 * Chat after chat, the comment first. `successText` words the toast for a single chat, `sendOnce` belongs to the sheet.
 * True when at least one chat has got it.
 */
export async function forwardToChats<T extends Target>(
  targets: readonly T[],
  comment: string,
  forward: (chatId: string, clientId: string) => Promise<unknown>,
  successText: (target: T) => string,
  sendOnce: SendOnce,
): Promise<boolean> {
  const reached: T[] = [];
  const missed: T[] = [];
  let reason = "";
  for (const target of targets) {
    try {
      const { id: chat } = target;
      if (comment) {
        await sendOnce(`${chat} ${comment}`, (client_id) =>
          api.sendMessage({ chat, client_id, content: comment }),
        );
      }
      await sendOnce(chat, (clientId) => forward(chat, clientId));
      reached.push(target);
    } catch (error) {
      missed.push(target);
      reason = reasonOf(error);
    }
  }
  const [only] = reached;
  if (reached.length > 1) toast.success(translate("Переслано в чаты: {n}", { n: reached.length }));
  else if (only) toast.success(successText(only));
  if (missed.length > 0) {
    const list = missed.map(({ title }) => title).join(", ");
    toast.error(only ? translate("Не переслано: {list}", { list }) : reason);
  }
  return only !== undefined;
}
