import { useEffect, useState } from "react";
import { cachedMediaUrl, signedMediaUrl } from "./signed";

type Ref = string | null | undefined;

/** Keeps the address it showed: a newly delivered signature must not load the same picture again. */
function useAddress(ref: Ref) {
  const [shown, setShown] = useState(() => ({ ref, url: cachedMediaUrl(ref), failed: false }));
  if (shown.ref !== ref) {
    const url = ref ? cachedMediaUrl(ref) || shown.url : "";
    setShown({ ref, url, failed: false });
  }
  useEffect(() => {
    if (!ref) return;
    let isWanted = true;
    const take = (url: string) => {
      if (isWanted) setShown((last) => (last.url === url ? last : { ref, url, failed: false }));
    };
    const fail = () => {
      if (isWanted) setShown((last) => ({ ...last, failed: true }));
    };
    const known = cachedMediaUrl(ref);
    if (known) take(known);
    else signedMediaUrl(ref).then(take, fail);
    return () => {
      isWanted = false;
    };
  }, [ref]);
  return shown;
}

/** The address to show; while another reference is being signed, and when that fails, the one before. */
export const useSignedMedia = (ref: Ref): string => useAddress(ref).url;

/** The same for those who say that a medium can't be had. */
export function useSignedMediaState(ref: Ref): { url: string; failed: boolean } {
  const { url, failed } = useAddress(ref);
  return { url: failed ? "" : url, failed };
}
