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
 * Leads people who are signed in already to the page they wanted. True while the session is checked, and until that
 * page is there.
 */
export function useReturning(goOn: () => void): boolean {
  const [isReturning, setReturning] = useState(hasAccessToken);

  // Another tab has signed in. All tabs share one session: a second account here would take over that tab too.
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
