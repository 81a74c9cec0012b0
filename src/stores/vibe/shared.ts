import { useEffect } from "react";
import { createStore, useStore } from "@/platform/store";
import { api } from "@/server/api";
import type { VibeLevelSettings } from "@/server/api/records";

/** The levels of everybody's scores; undefined until they have come. */
const settings = createStore<VibeLevelSettings | undefined>(undefined);
let latest: Promise<void> | null = null;

/**
 * Asks for the levels, unless they are there or on their way; `force` asks anew after a change. When they can't be had
 * the next screen that shows a score tries again.
 */
export function loadVibeLevels(force = false): Promise<void> {
  if (!force && settings.get()) return Promise.resolve();
  if (!force && latest) return latest;
  const loading: Promise<void> = api.getVibeLevels().then(
    (reply) => {
      if (latest === loading && Array.isArray(reply?.levels)) settings.set(reply);
    },
    () => {}, // without levels a score is still a number and a bar
  );
  latest = loading;
  void loading.then(() => {
    if (latest === loading) latest = null;
  });
  return loading;
}

export function useVibeLevels(): VibeLevelSettings | undefined {
  useEffect(() => void loadVibeLevels(), []);
  return useStore(settings);
}
