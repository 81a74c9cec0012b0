import { createStore } from "@/platform/store";
import type { ObsVideo } from "@/stores/calls";

export type BroadcastTab = "audio" | ObsVideo;

interface OpenSettings {
  isOpen: boolean;
  tab: BroadcastTab;
}

const CLOSED: OpenSettings = { isOpen: false, tab: "audio" };

/** Whoever copies links for a broadcast isn't interrupted when others come into the call. */
export const openSettings = createStore<OpenSettings>(CLOSED);

export const patchOpenSettings = (fields: Partial<OpenSettings>): void =>
  openSettings.set((held) => ({ ...held, ...fields }));

export const forgetOpenSettings = (): void => openSettings.set(CLOSED);
