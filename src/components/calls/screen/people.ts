import { useEffect, useMemo } from "react";
import { useStore } from "@/platform/store";
import { type CallPerson, fetchCallPerson, fetchedPeople, findCallPerson, useCalls } from "@/stores/calls";
import { chatList } from "@/stores/chats";

const UNKNOWN = "…";

/** Names and pictures of people in a call; "…" until a name is loaded. */
export function useCallPeople(ids: readonly string[]): CallPerson[] {
  // compared as text: the chats change with every message, but names and pictures hardly ever
  const read = () => JSON.stringify(ids.map((id) => findCallPerson(id) ?? { id, name: UNKNOWN }));
  useStore(fetchedPeople, read);
  const written = useStore(chatList, read);
  const people = useMemo((): CallPerson[] => JSON.parse(written), [written]);
  const unknown = people.flatMap(({ id, name }) => (name === UNKNOWN ? [id] : [])).join(" ");
  useEffect(() => {
    if (unknown) void Promise.allSettled(unknown.split(" ").map(fetchCallPerson));
  }, [unknown]);
  return people;
}

/** Everybody else in the call, be it a call of two or a group's. */
export function useOthers(): CallPerson[] {
  const peers = useCalls(({ group }) => group.peers);
  const isGroup = useCalls(({ group }) => group.state !== "idle");
  const peer = useCalls(({ pair }) => pair.peer);
  const people = useCallPeople(peers);
  if (isGroup) return people;
  return peer ? [peer] : [];
}
