import { useEffect } from "react";
import { useNavigate } from "react-router";
import { appLog, describeLogValue } from "@/platform/log";
import { hasAccessToken } from "@/server/http";
import { loadOwnProfile } from "@/stores/profile";

/**
 * Loads the own record when the page opens. When that fails, signed-in users stay, with the cached one; others go to
 * the sign-in. Pages with fields keep their language: a change would mount them anew under the writer.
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
