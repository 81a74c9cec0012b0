import { useEffect, useState } from "react";
import { cachedImageUrl, imageCacheKey, loadCachedImage, showImage } from "./images";

/** The address to show for an image: its cached copy, nothing while that loads, or the address itself. */
export function useCachedImage(url: string | null | undefined): string {
  const [settled, setSettled] = useState<{ url: string; shown: string } | null>(null);
  const key = url ? imageCacheKey(url) : null;
  const inMemory = url ? cachedImageUrl(url) : null;

  useEffect(() => {
    if (!url || !key || inMemory) return;
    let isWanted = true;
    void loadCachedImage(url, key).then((loaded) => {
      if (isWanted) setSettled({ url, shown: loaded ?? url });
    });
    return () => {
      isWanted = false;
    };
  }, [url, key, inMemory]);

  const address = !url || !key ? (url ?? "") : (inMemory ?? (settled?.url === url ? settled.shown : ""));
  useEffect(() => (key && address ? showImage(key) : undefined), [key, address]);
  return address;
}
