/*
 * Reads the stored actions and picks those that a person may be offered, sorted for display.
 */
import type { Action } from "@/server/api/records";
import type { Service } from "./context";
import { allowsAdult } from "./stickers";
import type { Collection } from "./store";

export type KeptAction = Action & { id: string; order: number };

export const actionsOf = (service: Service): Collection<KeptAction> =>
  service.store.collection<KeptAction>("actions");

/** What people may do to each other here, in the order of the list. */
export function offeredActions(service: Service, userId: string): KeptAction[] {
  const isAdult = allowsAdult(service, userId);
  // A record without `is_active` counts as active; only an explicit false hides it.
  return sortActions(
    actionsOf(service).filter(({ is_active, adult }) => is_active !== false && (isAdult || !adult)),
  );
}

/**
 * Sorts the given array itself; equal `order` values fall back to the Russian alphabet.
 */
export const sortActions = (actions: KeptAction[]): KeptAction[] =>
  actions.sort((a, b) => a.order - b.order || a.name.localeCompare(b.name, "ru"));
