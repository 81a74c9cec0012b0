import { useEffect, useMemo, useState } from "react";
import { after, Cleanup } from "@/platform/cleanup";
import { api } from "@/server/api";
import type { Chat, PersonHit } from "@/server/api/records";
import { strangersAmong, withoutAt } from "./people";

const SHORTEST_QUERY = 2;
/** People type several letters a second: only a pause is worth a request. */
const DELAY_MS = 350;

const NOBODY: readonly PersonHit[] = [];

/** Looks for people after a pause; the undo stops the wait and drops an answer under way. */
export function findPeople(text: string, show: (found: readonly PersonHit[]) => void): () => void {
  const cleanup = new Cleanup();
  if (text.length < SHORTEST_QUERY) {
    show(NOBODY);
    return () => {};
  }
  let isWanted = true;
  cleanup.add(() => {
    isWanted = false;
  });
  cleanup.add(
    after(DELAY_MS, async () => {
      const reply: unknown = await api.searchPeople(text).catch(() => null);
      if (isWanted) show(Array.isArray(reply) ? reply : NOBODY);
    }),
  );
  return () => cleanup.run();
}

/** People found for the list's query who have no direct chat with the user yet. */
export function usePeopleSearch(query: string, userId: string, chats: readonly Chat[]): readonly PersonHit[] {
  const text = withoutAt(query);
  const [found, setFound] = useState(NOBODY);
  useEffect(() => findPeople(text, setFound), [text]);
  return useMemo(() => strangersAmong(found, userId, chats), [found, userId, chats]);
}
