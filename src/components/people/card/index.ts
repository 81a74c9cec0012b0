/** Another person, over the screen one is on: who they are, and what one can do about them. */
import { lazyScreen } from "@/components/kit";
import { lazySheet } from "@/platform/lazy";

export { AvatarZoom } from "./AvatarZoom";

export const UserProfileModal = lazySheet(() => import("./UserProfileModal"));

/** The page /u/:username. */
export const PublicProfile = lazyScreen(() => import("./PublicProfile"));

/** For how long a chat keeps quiet. */
export const ChatMuteSheet = lazySheet(() => import("./ChatMuteSheet"));
