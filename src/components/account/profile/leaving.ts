import { useCallback } from "react";
import { useIsHere } from "@/components/kit";
import { leavePage } from "@/platform/links";

/** Goes back after saving, unless the user has left the page meanwhile. */
export function useLeavePage(): () => void {
  const isHere = useIsHere();
  return useCallback(() => {
    if (isHere.current) leavePage();
  }, [isHere]);
}
