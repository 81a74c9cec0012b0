/** A channel as a whole: what anybody may know of it, and what its people may change. */
import { lazySheet } from "@/platform/lazy";
import type { ChannelSettingsSheetProps } from "./ChannelSettingsSheet";

export const ChannelSettingsSheet = lazySheet<ChannelSettingsSheetProps>(
  () => import("./ChannelSettingsSheet"),
);
