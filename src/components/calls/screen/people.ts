import { useEffect } from "react";
import { useStore } from "@/platform/store";
import { type CallPerson, fetchCallPerson, fetchedPeople, findCallPerson, useCalls } from "@/stores/calls";
import { chatList } from "@/stores/chats";

/** Names and pictures of people in a call; "…" until somebody knows them. */
export function useCallPeople(ids: readonly string[]): CallPerson[] {
  // the screen stands by all day: without a call there is nobody to name
  useStore(chatList, (list) => (ids.length > 0 ? list : null));
  useStore(fetchedPeople);
  const unknown = ids.filter((id) => !findCallPerson(id)).join(" ");
  useEffect(() => {
    if (unknown) void Promise.allSettled(unknown.split(" ").map(fetchCallPerson));
  }, [unknown]);
  return ids.map((id) => findCallPerson(id) ?? { id, name: "…" });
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
