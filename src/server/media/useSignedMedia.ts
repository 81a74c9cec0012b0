import { useCallback, useEffect, useRef, useState } from "react";
import { askUntilAnswered } from "@/server/api";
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

/** The address as soon as the server can be reached; empty when it has none. */
const awaitMediaUrl = (ref: string): Promise<string> =>
  new Promise((resolve) => {
    askUntilAnswered(
      () => signedMediaUrl(ref),
      (asked) => resolve(asked.state === "ready" ? asked.value : ""),
    );
  });

/** Keeps the address it showed: a newly delivered signature must not load the same picture again. */
export function useSignedMediaState(ref: Ref): SignedMedia {
  const [shown, setShown] = useState(() => ({ ref, url: cachedMediaUrl(ref), failed: false }));
  if (shown.ref !== ref) {
    const url = ref ? cachedMediaUrl(ref) || shown.url : "";
    setShown({ ref, url, failed: false });
  }
  useEffect(() => {
    if (!ref) return;
    const take = (url: string, failed = false) =>
      setShown((last) => (last.url === url && last.failed === failed ? last : { ref, url, failed }));
    const known = cachedMediaUrl(ref);
    if (known) return take(known);
    let isWanted = true;
    const ask = () =>
      signedMediaUrl(ref).catch((error) => {
        // the address still shown may be the one of another message's medium
        if (isWanted) take("");
        throw error;
      });
    const stop = askUntilAnswered(ask, (asked) =>
      asked.state === "ready" ? take(asked.value) : take("", true),
    );
    return () => {
      isWanted = false;
      stop();
    };
  }, [ref]);

  const latest = useRef(shown);
  useEffect(() => {
    latest.current = shown;
  }, [shown]);
  const recover = useCallback(async () => {
    const { url: failedUrl } = latest.current;
    if (!ref) return false;
    const url = await renewedMediaUrl(ref, failedUrl, awaitMediaUrl);
    // the component shows another medium by now
    if (latest.current.ref !== ref || latest.current.url !== failedUrl) return true;
    if (url) setShown({ ref, url, failed: false });
    return url !== "";
  }, [ref]);
  return { url: shown.url, failed: shown.failed, recover };
}

/** The address to show; the one before while another reference is being signed, none when that fails. */
export const useSignedMedia = (ref: Ref): string => useSignedMediaState(ref).url;
