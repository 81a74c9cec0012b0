import { useEffect, useMemo, useState } from "react";
import { after } from "@/platform/cleanup";
import { useStore } from "@/platform/store";
import { api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { chatList } from "@/stores/chats";
import type { Person } from "./people";

/** People type on: the server is asked when they pause. */
const PAUSE_MS = 400;
const SHORTEST_SEARCH = 2;
const MOST_FOUND = 5;
const MOST_SHOWN = 20;

/** Everybody with whom the user shares a chat or a group, by name. */
function contactsIn(chats: readonly Chat[], userId: string): Person[] {
  const people = new Map<string, Person>();
  for (const { kind, participants = [] } of chats) {
    if (kind === "channel") continue;
    for (const person of participants) {
      if (person.id !== userId && !person.is_bot && !people.has(person.id)) people.set(person.id, person);
    }
  }
  return [...people.values()].sort((a, b) => a.username.localeCompare(b.username));
}

/** What is looked for when somebody types "@Anna ". */
const cleaned = (text: string): string => text.trim().replace(/^@/, "").toLowerCase();

/** People to choose from for what stands in the search field: one's contacts, else whom the server finds. */
export function useCandidates(text: string, userId: string, chosen: readonly Person[]) {
  const chats = useStore(chatList);
  const contacts = useMemo(() => contactsIn(chats, userId), [chats, userId]);
  const [answer, setAnswer] = useState<{ query: string; found: Person[] } | null>(null);

  const query = cleaned(text);
  const known = contacts.filter(({ username }) => username.toLowerCase().includes(query));
  const asked = query.length >= SHORTEST_SEARCH && known.length === 0 ? query : null;
  useEffect(() => {
    if (!asked) return;
    let isWanted = true;
    const stop = after(PAUSE_MS, async () => {
      const found = await api.searchUsers(asked).catch(() => []);
      if (isWanted) setAnswer({ query: asked, found });
    });
    return () => {
      isWanted = false;
      stop();
    };
  }, [asked]);

  const isAnswered = asked !== null && answer?.query === asked;
  const found = isAnswered ? answer.found.filter(({ id }) => id !== userId).slice(0, MOST_FOUND) : [];
  const taken = new Set(chosen.map(({ id }) => id));
  return {
    candidates: [...known, ...found].filter(({ id }) => !taken.has(id)).slice(0, MOST_SHOWN),
    isSearching: asked !== null && !isAnswered,
  };
}
