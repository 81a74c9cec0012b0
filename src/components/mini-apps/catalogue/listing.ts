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
 * The apps that match the text; null until the first answer. The last list stays while another text is asked for, but
 * not when that fails: it would pass for the answer.
 */
export function useMiniApps(text: string): Listing | null {
  const [listing, setListing] = useState<Listing | null>(null);
  useEffect(() => {
    let isWanted = true;
    const load = async () => {
      const apps = await api.listMiniApps(text.trim()).catch(() => "failed" as const);
      if (!isWanted) return;
      setListing((shown) =>
        // asked for the same text again: the list that is there is better than an error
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
