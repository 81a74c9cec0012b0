/** A channel as a whole: what anybody may know of it, and what its people may change. */
import { lazySheet } from "@/platform/lazy";
import type { ChannelSettingsProps } from "./ChannelSettings";

export const ChannelSettings = lazySheet<ChannelSettingsProps>(() => import("./ChannelSettings"));
