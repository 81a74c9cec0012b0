import { useCallback, useEffect, useState } from "react";
import { on } from "@/platform/events";
import { api } from "@/server/api";
import type { ChatParticipant } from "@/server/api/records";
import type { GroupRight } from "@/stores/chats";

/** Who looks at a group, and what they may do there. */
export interface Viewer {
  id: string;
  rights: readonly GroupRight[];
  ownerId: string | null;
}

const rankOf = ({ id, group_role }: ChatParticipant, ownerId: string | null): number =>
  id === ownerId ? 0 : group_role === "admin" ? 1 : 2;

/** The owner, the administrators, everybody else. */
export const sortMembers = (members: readonly ChatParticipant[], ownerId: string | null) =>
  members.toSorted((a, b) => rankOf(a, ownerId) - rankOf(b, ownerId));

const isInReach = ({ id }: ChatParticipant, viewer: Viewer) => id !== viewer.id && id !== viewer.ownerId;

export const mayAppoint = (member: ChatParticipant, viewer: Viewer): boolean =>
  viewer.rights.includes("admins") && isInReach(member, viewer);

/** Administrators are out of each other's reach. */
export const mayRemove = (member: ChatParticipant, viewer: Viewer): boolean =>
  viewer.rights.includes("remove") &&
  isInReach(member, viewer) &&
  (member.group_role !== "admin" || viewer.id === viewer.ownerId);

export interface Members {
  /** null until they are known. */
  all: readonly ChatParticipant[] | null;
  put: (member: ChatParticipant) => void;
  drop: (id: string) => void;
}

/** Everybody in the group, also as others change it. */
export function useMembers(chatId: string): Members {
  const [all, setAll] = useState<readonly ChatParticipant[] | null>(null);
  useEffect(() => {
    let asked = 0;
    const load = async () => {
      asked += 1;
      const turn = asked;
      const members = await api.getChatParticipants(chatId).catch(() => null);
      if (members && turn === asked) setAll(members);
    };
    void load();
    const stop = on("velk:group", ({ chat_id }) => {
      if (String(chat_id) === chatId) void load();
    });
    return () => {
      asked += 1; // drops an answer that is still on its way
      stop();
    };
  }, [chatId]);
  const put = useCallback((member: ChatParticipant) => {
    setAll((held) => {
      if (!held) return null; // not loaded yet: a list of one would be wrong
      const isKnown = held.some(({ id }) => id === member.id);
      return isKnown ? held.map((each) => (each.id === member.id ? member : each)) : [...held, member];
    });
  }, []);
  const drop = useCallback(
    (id: string) => setAll((held) => held?.filter((member) => member.id !== id) ?? null),
    [],
  );
  return { all, put, drop };
}
