import { useState } from "react";
import type { Chat } from "@/server/api/records";

const MOST_KEPT = 3;

/**
 * The conversations whose windows stay mounted, last opened at the end. Those that left the list go, except one that
 * is open or on its way out.
 */
export function keepPanes(
  kept: readonly string[],
  openId: string | null,
  isKnown: (id: string) => boolean,
): readonly string[] {
  const others = kept.filter((id) => id !== openId && isKnown(id));
  const next = openId === null ? others : [...others, openId].slice(-MOST_KEPT);
  return next.length === kept.length && next.every((id, at) => id === kept[at]) ? kept : next;
}

export function useKeptPanes(
  openId: string | null,
  chats: readonly Chat[],
  closingId: string | null,
): readonly string[] {
  const [kept, setKept] = useState<readonly string[]>([]);
  const next = keepPanes(kept, openId, (id) => id === closingId || chats.some((chat) => chat.id === id));
  if (next !== kept) setKept(next);
  return next;
}
