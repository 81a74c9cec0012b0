import { phonePlugin } from "@/platform/host";

/** Removes the phone's notifications of these chats. */
export function dismissChatNotifications(chatIds: readonly string[]): void {
  if (chatIds.length === 0) return;
  void phonePlugin("ChatNotifications")
    ?.dismiss({ chatIds: [...chatIds] })
    .catch(() => {});
}

/** Removes the phone's notifications of all chats but those that `stays` names. */
export function dismissReadChatNotifications(stays: (chatId: string) => boolean): void {
  void phonePlugin("ChatNotifications")
    ?.list()
    .then(({ chatIds }) => dismissChatNotifications(chatIds.filter((chatId) => !stays(chatId))))
    .catch(() => {});
}

/** With this secret the phone's own code may load from the server what a push message announces. */
export async function getPushSecret(): Promise<string | null> {
  try {
    return (await phonePlugin("PushSecret")?.get())?.secret || null;
  } catch {
    return null;
  }
}
