import { useLocation } from "react-router";
import { lazyPart } from "@/platform/lazy";
import { useNarrowScreen } from "@/platform/viewport";
import { currentTrack, usePlayerSelector } from "@/stores/player";

/** Loaded with the first track. */
const FloatingPlayer = lazyPart(() => import("./FloatingPlayer"));

/** On these pages wide screens have a rail, which holds the player. */
const WITH_RAIL = /^\/(chat|wall|saved|profile)\/?$/;

/** The player that follows the user through the client, wherever the screen has none of its own. */
export function MiniPlayerBar() {
  const { pathname } = useLocation();
  const isNarrow = useNarrowScreen();
  const isWanted = usePlayerSelector((state) => {
    const track = currentTrack(state);
    // voice messages of the open chat have their controls in its window
    return track !== null && !(track.kind === "voice" && track.chatId && track.chatId === state.openChat);
  });
  const hasOwnPlayer = pathname.startsWith("/music") || (!isNarrow && WITH_RAIL.test(pathname));
  return isWanted && !hasOwnPlayer && <FloatingPlayer />;
}
