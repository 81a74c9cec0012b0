import { useLayoutEffect, useMemo } from "react";
import { useStore } from "@/platform/store";
import { useBlockedUsers } from "@/stores/blocked";
import { createMessageSearch, type FoundMessages, SHORTEST_QUERY } from "./searching";

export interface MessageSearch extends FoundMessages {
  /** The query is long enough to search. */
  active: boolean;
  more: () => void;
}

/** Follows a query as it is typed, in all chats or in one. */
export function useMessageSearch(query: string, chatId?: string): MessageSearch {
  const text = query.trim();
  const search = useMemo(() => createMessageSearch(chatId), [chatId]);
  // before the paint: it would say "nothing found" about a query that was not sent yet
  useLayoutEffect(() => search.ask(text), [search, text]);
  const found = useStore(search.found);
  const blocked = useBlockedUsers();
  const hits = found.hits.filter(({ sender }) => !blocked.has(sender?.id ?? ""));
  return { ...found, hits, active: text.length >= SHORTEST_QUERY, more: search.more };
}
