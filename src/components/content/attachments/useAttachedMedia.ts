import { type RefCallback, useState } from "react";
import { type SignedMedia, useNearViewport, useSignedMediaState, wasMediaShown } from "@/server/media";

/** Addresses on this device of files that it uploaded itself, by media reference. */
export type LocalMedia = ReadonlyMap<string, string>;

export interface AttachedMedia extends Pick<SignedMedia, "failed" | "recover"> {
  /** The ref of the box that shows it. */
  attach: RefCallback<Element>;
  /** Near the visible part, or on screen before: worth loading. */
  isWanted: boolean;
  /** On screen before: it is there at once, without placeholder and fade. */
  wasShown: boolean;
  isLocal: boolean;
  /** Empty while there is no address. */
  url: string;
}

/** The address of what a message shows, asked for when the box comes near. */
export function useAttachedMedia(
  raw: string,
  { localMap, seenKey = raw }: { localMap?: LocalMedia; seenKey?: string | null } = {},
): AttachedMedia {
  const [attach, isNear] = useNearViewport();
  const [wasShown] = useState(() => wasMediaShown(seenKey));
  const isWanted = isNear || wasShown;
  const local = raw.startsWith("blob:") ? raw : localMap?.get(raw);
  const signed = useSignedMediaState(isWanted && !local ? raw : null);
  return {
    attach,
    isWanted,
    wasShown,
    // a file uploaded from this device is shown from there
    isLocal: local !== undefined || signed.url.startsWith("blob:"),
    url: local ?? signed.url,
    failed: signed.failed,
    recover: signed.recover,
  };
}

/** The poster for `VideoPreview`; one that can't be loaded counts as none. */
export function usePoster(ref: string | null | undefined, isWanted: boolean) {
  const { url, failed, recover } = useSignedMediaState(isWanted ? ref : null);
  const [brokenRef, setBrokenRef] = useState<string | null>(null);
  return {
    poster: ref && !failed && brokenRef !== ref ? url : undefined,
    onPosterError: async () => {
      if (ref && !(await recover())) setBrokenRef(ref);
    },
  };
}
