import { useEffect, useState } from "react";
import { api } from "@/server/api";
import type { ChannelRecord, PersonHit } from "@/server/api/records";
import { withoutAt } from "./people";

export interface DialogFinds {
  people: readonly PersonHit[];
  channels: readonly ChannelRecord[];
  /** The text for which this was found; the field may be ahead of it. */
  text: string;
}

const NOTHING: DialogFinds = { people: [], channels: [], text: "" };

/** A failed search finds nothing. */
const listOf = async <T>(asking: Promise<T[]>): Promise<readonly T[]> => {
  const reply: unknown = await asking.catch(() => null);
  return Array.isArray(reply) ? reply : [];
};

/** People, and channels where they are wanted, with every letter typed; the answer to the last text stays. */
export function useDialogSearch(text: string, withChannels: boolean): DialogFinds {
  const [finds, setFinds] = useState(NOTHING);
  useEffect(() => {
    if (!text.trim()) {
      setFinds(NOTHING);
      return;
    }
    let isWanted = true;
    const search = async () => {
      const name = withoutAt(text);
      const [people, channels] = await Promise.all([
        name ? listOf(api.searchPeople(name)) : [],
        withChannels ? listOf(api.discoverChannels(text)) : [],
      ]);
      if (isWanted) setFinds({ people, channels, text });
    };
    void search();
    return () => {
      isWanted = false;
    };
  }, [text, withChannels]);
  return finds;
}
