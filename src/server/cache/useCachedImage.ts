import { useEffect, useState } from "react";
import { after, Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { cachedImageUrl, imageCacheKey, isWorthAnotherTry, loadCachedImage, showImage } from "./images";

/** A lost request is repeated once after this time; after that only when the connection is back. */
const TRY_AGAIN_MS = 3000;

/** The address to show for an image: its cached copy, nothing while that loads, or the address itself. */
export function useCachedImage(url: string | null | undefined): string {
  const [settled, setSettled] = useState<{ url: string; shown: string } | null>(null);
  const key = url ? imageCacheKey(url) : null;
  const inMemory = url ? cachedImageUrl(url) : null;

  useEffect(() => {
    if (!url || !key || inMemory) return;
    let isWanted = true;
    const cleanup = new Cleanup();
    cleanup.add(() => {
      isWanted = false;
    });
    const load = async () => {
      const loaded = await loadCachedImage(url, key);
      if (isWanted) setSettled({ url, shown: loaded ?? url });
      return isWanted && !loaded && isWorthAnotherTry(key);
    };
    void load().then((isMissing) => {
      if (!isMissing) return;
      cleanup.add(after(TRY_AGAIN_MS, load));
      cleanup.add(on("velk:socket-open", () => void load()));
    });
    return () => cleanup.run();
  }, [url, key, inMemory]);

  const address = !url || !key ? (url ?? "") : (inMemory ?? (settled?.url === url ? settled.shown : ""));
  useEffect(() => (key && address ? showImage(key) : undefined), [key, address]);
  return address;
}
