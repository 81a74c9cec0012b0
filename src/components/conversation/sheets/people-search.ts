import { useEffect, useState } from "react";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";

interface Found {
  people: readonly ProfileRecord[];
  /** The text for which these people were found; the field may be ahead of it. */
  text: string;
}

/** The bot that takes ideas for the developers: it answers in a chat of its own and can't join others. */
const isIdeaBox = ({ is_bot, username }: ProfileRecord): boolean =>
  is_bot === true && username === "Долгий ящик";

const NOBODY: Found = { people: [], text: "" };

/** People by their names, with every letter typed; the answer to the last text counts. */
export function useFoundPeople(text: string): Found {
  const [found, setFound] = useState(NOBODY);
  const query = text.trim();
  useEffect(() => {
    if (!query) {
      setFound(NOBODY);
      return;
    }
    let isWanted = true;
    const search = async () => {
      const reply: unknown = await api.searchUsers(query).catch(() => null);
      const people: ProfileRecord[] = Array.isArray(reply) ? reply : [];
      if (isWanted) setFound({ people: people.filter((person) => !isIdeaBox(person)), text: query });
    };
    void search();
    return () => {
      isWanted = false;
    };
  }, [query]);
  return found;
}
