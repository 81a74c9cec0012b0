/*
 * Binds what a message row can ask for to the state of one window. Rows hand over only keys, ids
 * and details such as a quote or a button; the state is added here, so a row never has to hold it.
 * Menus and pictures open as overlays, jumps go to the feed, and the rest is passed on to the
 * functions in `doing`.
 */
import type { RowActions } from "@/components/conversation/row";
import { toggleMark, type WindowState } from "@/components/conversation/state";
import { pressBotButton } from "./doing/bots";
import { addToPlaylist } from "./doing/collecting";
import { openForwardOrigin, openUserProfile } from "./doing/people";
import { play, playSound } from "./doing/playing";
import { react } from "./doing/reacting";
import { select } from "./doing/selecting";
import { transcribe } from "./doing/translating";
import { reply } from "./doing/writing";

/** What the rows of one window can do. */
export function createRowActions(state: WindowState): RowActions {
  return {
    openMenu: (key, at) => state.open({ kind: "message-menu", key, at }),
    reply: (key, quote) => reply(state, key, quote),
    react: (key, pick) => react(state, key, pick),
    // Without a mounted feed the jump is dropped silently.
    jumpTo: (messageId) => state.feed.current?.jumpToMessage(messageId),
    openMedia: (key, url) => state.open({ kind: "pictures", key, url }),
    play: (key, fromSeconds) => play(state, key, fromSeconds),
    press: (key, button) => void pressBotButton(state, key, button),
    select: (key) => select(state, key),
    openProfile: (userId) => openUserProfile(state, userId),
    // A key in this set shows its original, so translations are what a row begins with.
    toggleTranslation: (key) => toggleMark(state.marks, "untranslatedShown", key),
    transcribe: (key) => void transcribe(state, key),
    playSound: (key) => playSound(state, key),
    addToPlaylist: (keys) => addToPlaylist(state, keys),
    openOrigin: (key) => openForwardOrigin(state, key),
  };
}
