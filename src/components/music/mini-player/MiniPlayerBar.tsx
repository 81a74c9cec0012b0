import { useLocation } from "react-router";
import { lazyPart } from "@/platform/lazy";
import { useNarrowScreen } from "@/platform/viewport";
import { currentTrack, usePlayerSelector } from "@/stores/player";

/** Its code comes with the first track. */
const FloatingPlayer = lazyPart(() => import("./FloatingPlayer"));

/** Where wide screens have the rail, and the player in it. */
const WITH_RAIL = /^\/(chat|wall|saved|profile)\/?$/;

/** The player that follows the user through the client, wherever the screen has none of its own. */
export function MiniPlayerBar() {
  const { pathname } = useLocation();
  const isNarrow = useNarrowScreen();
  const isWanted = usePlayerSelector((state) => {
    const track = currentTrack(state);
    // the chat's own window plays its voice messages
    return track !== null && !(track.kind === "voice" && track.chatId && track.chatId === state.openChat);
  });
  const hasOwnPlayer = pathname.startsWith("/music") || (!isNarrow && WITH_RAIL.test(pathname));
  return isWanted && !hasOwnPlayer && <FloatingPlayer />;
}
