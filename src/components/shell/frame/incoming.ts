/*
 * Turns a tapped push notification into a route. The kind decides first, then the chat id; with
 * neither of use, the page is shown and nothing navigates.
 */
import { type ChatRouteState, navigate } from "@/platform/links";
import { showPage } from "@/platform/viewport";
import { readCache } from "@/server/cache";

/** What a tapped push notification carries. */
export interface PushTapData {
  kind?: "vibe" | "pet" | "wall_post" | (string & {});
  chat_id?: string | number;
}

/** Opens the screen that a tapped notification is about. */
export function openPushTap({ kind, chat_id }: PushTapData): void {
  showPage();
  const chatId = chat_id === undefined || chat_id === null ? null : String(chat_id);
  // Both ids are compared as text, so 42 matches "42". Without a cached wall, its chat opens under
  // /chat unless the kind says wall_post.
  const wallId = readCache("wall")?.id;
  if (kind === "vibe" || kind === "pet") navigate("/profile");
  else if (kind === "wall_post" || (chatId !== null && chatId === String(wallId))) navigate("/wall");
  else if (chatId !== null) navigate("/chat", { state: { chatId } satisfies ChatRouteState });
}
