import { useCallback, useEffect, useRef } from "react";
import { leavePage } from "@/platform/links";

/** The way back once something was saved; does nothing when the user has gone elsewhere by then. */
export function useLeavePage(): () => void {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return useCallback(() => {
    if (isShown.current) leavePage();
  }, []);
}
