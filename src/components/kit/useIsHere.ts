import { type RefObject, useEffect, useRef } from "react";

/** Whether the component still stands on the screen: what ends late asks before it leads somewhere else. */
export function useIsHere(): RefObject<boolean> {
  const isHere = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);
  return isHere;
}
