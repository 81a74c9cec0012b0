import { useState } from "react";
import { toastFailure } from "@/platform/toast";

type Run = (act: () => Promise<unknown>, failure?: string) => Promise<void>;

/** Runs one thing at a time; what is asked for meanwhile is ignored. Says why it failed, or else `failure`. */
export function useBusy(): [isBusy: boolean, run: Run] {
  const [isBusy, setBusy] = useState(false);
  const run: Run = async (act, failure = "Не получилось") => {
    if (isBusy) return;
    setBusy(true);
    try {
      await act();
    } catch (error) {
      toastFailure(error, failure);
    }
    setBusy(false);
  };
  return [isBusy, run];
}
