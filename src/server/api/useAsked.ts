import { useEffect, useEffectEvent, useState } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { isRefusal } from "@/server/http";

export type Asked<T> = { state: "loading" | "missing" } | { state: "ready"; value: T };

/** Between two tries, doubled each time. */
const PAUSE_MS = { first: 3000, longest: 60_000 };

/** Asks until the server has answered: after a pause, and as soon as the network is back. Gives the undo. */
export function askUntilAnswered<T>(
  ask: () => Promise<T>,
  tell: (asked: Asked<T>) => void = () => {},
): () => void {
  const cleanup = new Cleanup();
  let isWanted = true;
  let isAsking = false;
  let pauseMs = PAUSE_MS.first;
  let stopWaiting = () => {};
  const end = (asked: Asked<T>) => {
    if (!isWanted) return;
    stop();
    tell(asked);
  };
  const attempt = () => {
    if (isAsking) return;
    isAsking = true;
    stopWaiting();
    ask()
      .then(
        (value) => end({ state: "ready", value }),
        (error: unknown) => {
          if (isRefusal(error)) return end({ state: "missing" });
          if (isWanted) stopWaiting = after(pauseMs, attempt);
          pauseMs = Math.min(2 * pauseMs, PAUSE_MS.longest);
        },
      )
      .finally(() => {
        isAsking = false;
      });
  };
  const stop = () => {
    isWanted = false;
    cleanup.run();
  };
  cleanup.add(() => stopWaiting());
  cleanup.add(listen(window, "online", attempt));
  cleanup.add(on("velk:socket-open", attempt));
  attempt();
  return stop;
}

/**
 * What the server has under this name, asked for when a component appears and when the name changes; a late answer for
 * the name before changes nothing. A fault on the way counts as no answer. `change` keeps what an action has made of it.
 */
export function useAsked<T>(
  name: string | null,
  load: () => Promise<T>,
): [asked: Asked<T>, change: (fields: Partial<T>) => void] {
  const [held, setHeld] = useState<{ name: string | null; asked: Asked<T> }>({
    name,
    asked: { state: "loading" },
  });
  const ask = useEffectEvent(load);
  useEffect(() => {
    if (name === null) return;
    return askUntilAnswered(
      () => ask(),
      (asked: Asked<T>) => setHeld({ name, asked }),
    );
  }, [name]);
  const change = (fields: Partial<T>) =>
    setHeld((last) =>
      last.asked.state === "ready"
        ? { ...last, asked: { state: "ready", value: { ...last.asked.value, ...fields } } }
        : last,
    );
  return [held.name === name ? held.asked : { state: "loading" }, change];
}
