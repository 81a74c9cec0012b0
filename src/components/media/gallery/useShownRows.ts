import { useMemo } from "react";
import type { Message } from "@/server/api/records";
import { useBlockedUsers } from "@/stores/blocked";
import { authorOf } from "@/stores/conversation";

/** Without what blocked people have sent, as in the chat itself. */
export function useShownRows(rows: readonly Message[] | undefined): readonly Message[] | undefined {
  const blocked = useBlockedUsers();
  return useMemo(() => rows?.filter((row) => !blocked.has(authorOf(row) ?? "")), [rows, blocked]);
}
