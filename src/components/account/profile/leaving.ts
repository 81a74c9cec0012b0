import { useCallback } from "react";
import { useIsHere } from "@/components/kit";
import { leavePage } from "@/platform/links";

/** The way back once something was saved; does nothing when the user has gone elsewhere by then. */
export function useLeavePage(): () => void {
  const isHere = useIsHere();
  return useCallback(() => {
    if (isHere.current) leavePage();
  }, [isHere]);
}
