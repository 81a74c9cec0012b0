import { useEffect } from "react";
import type { SoundsToChoose } from "@/components/stickers/picker";
import { createStore, useStore } from "@/platform/store";
import { api } from "@/server/api";

/** The sounds that a message can bring. One list for all chats: the panel shows it at once from its second opening on. */
const catalogue = createStore<SoundsToChoose>("loading");

async function refresh(): Promise<void> {
  const reply: unknown = await api.getNotificationSounds().catch(() => null);
  if (Array.isArray(reply)) catalogue.set(reply);
  // an older list is better than none
  else catalogue.set((held) => (typeof held === "string" ? "failed" : held));
}

/** Before anybody opens the panel; asks once. */
export const prefetchSounds = (): void => {
  if (catalogue.get() === "loading") void refresh();
};

/** Asked again with each opening: packs come and go. */
export function useSounds(): SoundsToChoose {
  useEffect(() => void refresh(), []);
  return useStore(catalogue);
}
