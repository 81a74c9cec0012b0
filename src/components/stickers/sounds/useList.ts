import { useEffect, useState } from "react";
import { askUntilAnswered } from "@/server/api";

/** A list for as long as a component is there; null until the server has answered. A refusal counts as an empty one. */
export function useList<Entry>(load: () => Promise<readonly Entry[]>) {
  const [list, setList] = useState<readonly Entry[] | null>(null);
  useEffect(
    () => askUntilAnswered(load, (asked) => setList(asked.state === "ready" ? asked.value : [])),
    [load],
  );
  return [list, setList] as const;
}
