import { useEffect } from "react";
import type { SoundsToChoose } from "@/components/stickers/picker";
import { createStore, useStore } from "@/platform/store";
import { api, askUntilAnswered } from "@/server/api";

/** The sounds that a message can bring. One list for all chats: the panel shows it at once from its second opening on. */
const catalogue = createStore<SoundsToChoose>("loading");

async function refresh(): Promise<void> {
  try {
    const reply: unknown = await api.getNotificationSounds();
    if (!Array.isArray(reply)) throw new TypeError("no list of sounds");
    catalogue.set(reply);
  } catch (error) {
    // an older list is better than none
    catalogue.set((held) => (typeof held === "string" ? "failed" : held));
    throw error;
  }
}

/** Before anybody opens the panel; asks once. */
export const prefetchSounds = (): void => {
  if (catalogue.get() === "loading") refresh().catch(() => {}); // the panel asks again
};

/** Asked again with each opening: packs come and go. */
export function useSounds(): SoundsToChoose {
  useEffect(() => askUntilAnswered(refresh), []);
  return useStore(catalogue);
}
