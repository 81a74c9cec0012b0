import { useCallback, useEffect, useRef, useState } from "react";
import { cachedMediaUrl, renewedMediaUrl, signedMediaUrl } from "./signed";

type Ref = string | null | undefined;

export interface SignedMedia {
  url: string;
  /** No address can be had. */
  failed: boolean;
  /**
   * For a picture or video that didn't load: its address may have run out. Gives it another one, or false when the
   * medium itself is to blame.
   */
  recover: () => Promise<boolean>;
}

/** Keeps the address it showed: a newly delivered signature must not load the same picture again. */
export function useSignedMediaState(ref: Ref): SignedMedia {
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
      // the address still shown may be the one of another message's medium
      if (isWanted) setShown({ ref, url: "", failed: true });
    };
    const known = cachedMediaUrl(ref);
    if (known) take(known);
    else signedMediaUrl(ref).then(take, fail);
    return () => {
      isWanted = false;
    };
  }, [ref]);

  const latest = useRef(shown);
  useEffect(() => {
    latest.current = shown;
  }, [shown]);
  const recover = useCallback(async () => {
    const { url: failedUrl } = latest.current;
    if (!ref) return false;
    const url = await renewedMediaUrl(ref, failedUrl);
    // the component shows another medium by now
    if (latest.current.ref !== ref || latest.current.url !== failedUrl) return true;
    if (url) setShown({ ref, url, failed: false });
    return url !== "";
  }, [ref]);
  return { url: shown.url, failed: shown.failed, recover };
}

/** The address to show; the one before while another reference is being signed, none when that fails. */
export const useSignedMedia = (ref: Ref): string => useSignedMediaState(ref).url;
