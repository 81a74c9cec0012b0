import { startTransition, useEffect, useState } from "react";
import { useNavigationType } from "react-router";
import { afterPaint } from "@/platform/after-paint";

/**
 * For long pages: false until the first screenful is painted, what lies below comes then. Whoever comes back may have
 * been anywhere on the page, and gets it whole.
 */
export function useWholePage(): boolean {
  const [isWhole, setWhole] = useState(useNavigationType() === "POP");
  useEffect(() => afterPaint(() => startTransition(() => setWhole(true))), []);
  return isWhole;
}
