import { lazyPart, lazySheet } from "@/platform/lazy";

export { type ChatMediaTab, MEDIA_TABS } from "./tabs";

/** Everything that was sent in a chat, by kind and month. */
export const ChatMediaGallery = lazySheet(() => import("./ChatMediaGallery"));

/** The newest of it, for the card of the person behind the chat. */
export const ProfileMediaStrip = lazyPart(() => import("./ProfileMediaStrip"));
