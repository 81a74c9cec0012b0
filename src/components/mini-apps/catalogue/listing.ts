import { useEffect, useState } from "react";
import { after } from "@/platform/cleanup";
import { api } from "@/server/api";
import type { MiniAppListing } from "@/server/api/records";

const PAUSE_MS = 250;

interface Listing {
  /** The text in the field that this answers. */
  text: string;
  apps: readonly MiniAppListing[] | "failed";
}

/**
 * The apps that fit the text: null while the first ones load. While another text is asked for the former list stays,
 * but never in place of an answer that failed: it belongs to other words.
 */
export function useMiniApps(text: string): Listing | null {
  const [listing, setListing] = useState<Listing | null>(null);
  useEffect(() => {
    let isWanted = true;
    const load = async () => {
      const apps = await api.listMiniApps(text.trim()).catch(() => "failed" as const);
      if (!isWanted) return;
      setListing((shown) =>
        // the same list was there before: better old than none
        apps === "failed" && shown?.text === text && shown.apps !== "failed" ? shown : { text, apps },
      );
    };
    // emptying the field shows everything at once
    const undo = after(text ? PAUSE_MS : 0, () => void load());
    return () => {
      isWanted = false;
      undo();
    };
  }, [text]);
  return listing;
}
