import { useEffect } from "react";
import { useNavigate } from "react-router";
import { appLog, describeLogValue } from "@/platform/log";
import { hasAccessToken } from "@/server/http";
import { loadOwnProfile } from "@/stores/profile";

/**
 * Loads the own record when the page opens. Without it whoever is signed in stays, with what is known of them; everybody
 * else signs in. A page with fields doesn't take over the account's language: it would be built anew under the writer.
 */
export function useFreshRecord({ withLanguage = false } = {}): void {
  const navigate = useNavigate();
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the page opens
  useEffect(() => {
    let isShown = true;
    loadOwnProfile(() => withLanguage && isShown).catch((error: unknown) => {
      appLog.warn(`profile: ${describeLogValue(error)}`);
      if (isShown && !hasAccessToken()) navigate("/auth", { replace: true });
    });
    return () => {
      isShown = false;
    };
  }, []);
}
