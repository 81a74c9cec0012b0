import { useState } from "react";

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
