import { mayStore, type WindowState } from "@/components/conversation/state";
import { outbox } from "@/stores/conversation";
import type { Recorder, Recording } from "@/stores/recorder";
import { forgetFiles, keepTray, takeLeftFiles } from "@/stores/trays";

const placeOf = ({ chatId }: WindowState): string => `${chatId}/spoken`;

/** Keeps what is being spoken, as far as it got: a page can end at any moment. */
export function keepUnfinished(state: WindowState, { soFar }: Recorder): void {
  const partsIn = ({ recording }: ReturnType<typeof soFar.get>) => (recording ? [recording] : []);
  keepTray(placeOf(state), soFar, partsIn, () => mayStore(state.conversation));
}

/** Shows a recording that an earlier page left unfinished in the chat, as not sent. Until undone. */
export const takeUnfinished = (state: WindowState): (() => void) =>
  takeLeftFiles<Recording>(placeOf(state), (left) => {
    // each stored recording contains the ones before it
    const recording = { ...left.at(-1)!, flip: false };
    outbox.send(state.chatId, { content: { recording }, isHeld: true });
    forgetFiles(left);
  });
