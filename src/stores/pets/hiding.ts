/*
 * Keeps a flag in the device's storage and redraws the components that use it through an event,
 * raised only after the write so that they read the new value.
 */
import { useSyncExternalStore } from "react";
import { on, raise } from "@/platform/events";
import { readStored, writeStored } from "@/platform/storage";

const KEY = "velk:pets-hidden";

/** Whether this device shows no pets in chats. */
export const isPetsHidden = (): boolean => readStored(KEY) === "1";

export function setPetsHidden(hidden: boolean): void {
  writeStored(KEY, hidden ? "1" : "0", "device");
  raise("velk:pets-hidden");
}

const subscribe = (redraw: () => void) => on("velk:pets-hidden", redraw);

export const usePetsHidden = (): boolean => useSyncExternalStore(subscribe, isPetsHidden, isPetsHidden);
