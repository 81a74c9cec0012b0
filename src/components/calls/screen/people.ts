import { useEffect, useState } from "react";
import { useStore } from "@/platform/store";
import { api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { type CallPerson, useCalls } from "@/stores/calls";
import { chatList } from "@/stores/chats";

/** Whoever is in none of the own chats; kept as long as the client runs. */
const fetched = new Map<string, CallPerson>();

function find(chats: readonly Chat[], id: string): CallPerson | undefined {
  for (const { participants } of chats) {
    const person = participants?.find((each) => each.id === id);
    if (person) return { id, name: person.username, avatarUrl: person.avatar_url };
  }
  return fetched.get(id);
}

/** Names and pictures of people in a call; "…" until somebody knows them. */
export function useCallPeople(ids: readonly string[]): CallPerson[] {
  const chats = useStore(chatList);
  const [, setCount] = useState(0);
  const unknown = ids.filter((id) => !find(chats, id)).join(" ");
  useEffect(() => {
    if (!unknown) return;
    let isWanted = true;
    const ask = async (id: string) => {
      const { username, avatar_url } = await api.getProfileById(id);
      fetched.set(id, { id, name: username, avatarUrl: avatar_url });
    };
    void Promise.allSettled(unknown.split(" ").map(ask)).then(() => {
      if (isWanted) setCount((count) => count + 1);
    });
    return () => {
      isWanted = false;
    };
  }, [unknown]);
  return ids.map((id) => find(chats, id) ?? { id, name: "…" });
}

/** Everybody else in the call, whichever engine has it. */
export function useOthers(): CallPerson[] {
  const peers = useCalls(({ group }) => group.peers);
  const isGroup = useCalls(({ group }) => group.state !== "idle");
  const peer = useCalls(({ pair }) => pair.peer);
  const people = useCallPeople(peers);
  if (isGroup) return people;
  return peer ? [peer] : [];
}
