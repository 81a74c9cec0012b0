import { useEffect, useState } from "react";
import { listen } from "@/platform/cleanup";
import { api, hasAccessToken } from "@/server/api";
import { isRefusal } from "@/server/http";
import { signOut } from "@/server/session";

/** Only a refusal ends a session: without a network it may still be a good one. */
export async function hasGoodSession(): Promise<boolean> {
  try {
    return Boolean((await api.getProfile())?.id);
  } catch (error) {
    return !isRefusal(error);
  }
}

/**
 * Sends people who are signed in already on their way. True while that is being found out, and while the page is
 * about to go.
 */
export function useReturning(goOn: () => void): boolean {
  const [isReturning, setReturning] = useState(hasAccessToken);

  // Somebody signed in from another tab. Both use the same tokens: a second account here would write in its name.
  useEffect(
    () =>
      listen<Window, StorageEvent>(window, "storage", ({ key, newValue }) => {
        if (key === "access_token" && newValue) setReturning(true);
      }),
    [],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once a session
  useEffect(() => {
    if (!isReturning) return;
    let isWanted = true;
    void hasGoodSession().then((isGood) => {
      if (!isWanted) return;
      if (isGood) goOn();
      else void signOut(); // loads this page anew, without the session
    });
    return () => {
      isWanted = false;
    };
  }, [isReturning]);
  return isReturning;
}
