import { useEffect, useMemo, useState } from "react";
import { on } from "@/platform/events";
import type { Message } from "@/server/api/records";
import { useBlockedUsers } from "@/stores/blocked";
import { authorOf } from "@/stores/conversation";

const NONE: ReadonlySet<string> = new Set();

/** Without what blocked people have sent and what has been deleted since it was loaded, as in the chat itself. */
export function useShownRows(rows: readonly Message[] | undefined): readonly Message[] | undefined {
  const blocked = useBlockedUsers();
  const [gone, setGone] = useState(NONE);
  useEffect(() => on("velk:gone", ({ ids }) => setGone((known) => new Set([...known, ...ids]))), []);
  return useMemo(
    () => rows?.filter((row) => !blocked.has(authorOf(row) ?? "") && !gone.has(row.id)),
    [rows, blocked, gone],
  );
}
