import { startTransition, useEffect, useState } from "react";
import { useNavigationType } from "react-router";
import { afterPaint } from "@/platform/after-paint";

/**
 * For long pages: false until the first screenful is painted. True at once after going back: the place to scroll to may
 * lie anywhere on the page.
 */
export function useWholePage(): boolean {
  const [isWhole, setWhole] = useState(useNavigationType() === "POP");
  useEffect(() => afterPaint(() => startTransition(() => setWhole(true))), []);
  return isWhole;
}
