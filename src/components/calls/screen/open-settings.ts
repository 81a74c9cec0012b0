import { createStore } from "@/platform/store";
import type { ObsVideo } from "@/stores/calls";

export type BroadcastTab = "audio" | ObsVideo;

interface OpenSettings {
  isOpen: boolean;
  tab: BroadcastTab;
}

const CLOSED: OpenSettings = { isOpen: false, tab: "audio" };

/** Kept outside the component: the settings stay open when a call of two becomes a group's. */
export const openSettings = createStore<OpenSettings>(CLOSED);

export const patchOpenSettings = (fields: Partial<OpenSettings>): void =>
  openSettings.set((held) => ({ ...held, ...fields }));

export const forgetOpenSettings = (): void => openSettings.set(CLOSED);
