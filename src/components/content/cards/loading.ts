import { useEffect, useEffectEvent, useState } from "react";

export type Loaded<T> = { state: "loading" | "failed" } | { state: "ready"; value: T };

/**
 * What a card's link names, asked for when the card appears and when its link changes; a late answer for the link
 * before changes nothing. `change` keeps what an action has made of it.
 */
export function useLoaded<T>(
  link: string | null,
  load: () => Promise<T>,
): [loaded: Loaded<T>, change: (fields: Partial<T>) => void] {
  const [held, setHeld] = useState<{ link: string | null; loaded: Loaded<T> }>({
    link,
    loaded: { state: "loading" },
  });
  const ask = useEffectEvent(load);
  useEffect(() => {
    if (link === null) return;
    let isWanted = true;
    const take = (loaded: Loaded<T>) => isWanted && setHeld({ link, loaded });
    ask().then(
      (value) => take({ state: "ready", value }),
      () => take({ state: "failed" }),
    );
    return () => {
      isWanted = false;
    };
  }, [link]);
  const change = (fields: Partial<T>) =>
    setHeld((last) =>
      last.loaded.state === "ready"
        ? { ...last, loaded: { state: "ready", value: { ...last.loaded.value, ...fields } } }
        : last,
    );
  return [held.link === link ? held.loaded : { state: "loading" }, change];
}

/** Runs one thing at a time; what is asked for meanwhile is ignored. */
export function useBusy(): [isBusy: boolean, run: (act: () => Promise<void>) => void] {
  const [isBusy, setBusy] = useState(false);
  const run = (act: () => Promise<void>) => {
    if (isBusy) return;
    setBusy(true);
    void act().finally(() => setBusy(false));
  };
  return [isBusy, run];
}
