/*
 * Runs the picked entry of a message's menu through a table with one deed for each action. Some
 * deeds open an overlay for the message's key, others copy, send or change something through the
 * neighbouring modules. The table's type covers every MessageAction, so a new action doesn't
 * compile until it has a deed.
 */
import { copyWords } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { currentLanguage } from "@/platform/i18n";
import { actionSentence } from "@/stores/actions";
import { deleteWithUndo } from "@/stores/conversation";
import { ownProfile } from "@/stores/profile";
import type { MessageAction } from "../menu/entries";
import { addAlbumToPlaylist } from "./collecting";
import { addToSaved } from "./forwarding";
import { togglePin } from "./pinning";
import { readRow, withAlbums } from "./reading";
import { saveVideo } from "./saving";
import { startSelection } from "./selecting";
import { translateText, translateVoice } from "./translating";
import { edit, reply } from "./writing";

/** What each entry of a message's menu does. */
const DEEDS: Record<MessageAction, (state: WindowState, key: string) => unknown> = {
  react: (state, key) => state.open({ kind: "reactions", key }),
  reply: (state, key) => reply(state, key),
  act: (state, key) => state.open({ kind: "action", key }),
  copy: (state, key) => {
    const row = readRow(state, key);
    // The sentence of an action comes before the raw content, which is copied when there is no
    // such sentence.
    return copyWords((row && actionSentence(row, ownProfile.get()?.id ?? "")?.text) ?? row?.content);
  },
  copyTranslation: (state, key) => copyWords(readRow(state, key)?.translations?.[currentLanguage()]),
  selectText: (state, key) => state.open({ kind: "select-text", key }),
  translate: translateText,
  translateVoice,
  pin: togglePin,
  forward: (state, key) => state.open({ kind: "forward", keys: [key] }),
  saveVideo,
  edit,
  save: (state, key) => addToSaved(state, [key]),
  addToPlaylist: addAlbumToPlaylist,
  viewers: (state, key) => state.open({ kind: "viewers", key }),
  report: (state, key) => state.open({ kind: "report", key }),
  // Takes the whole album along: pressing one of three pictures deletes all three.
  deleteForMe: (state, key) => deleteWithUndo(state.chatId, withAlbums(state, [key]), "me"),
  deleteForAll: (state, key) => deleteWithUndo(state.chatId, withAlbums(state, [key]), "all"),
  select: startSelection,
};

/**
 * The result is dropped, so callers can't wait for a deed or catch its failure.
 */
export const perform = (state: WindowState, key: string, action: MessageAction): void =>
  void DEEDS[action](state, key);
