import { isAudioFile } from "@/components/content/attachments";
import { rowId } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { Cleanup, listen } from "@/platform/cleanup";
import { mediaUrl } from "@/server/api";
import type { Row } from "@/stores/conversation";
import { playSound as playFile } from "@/stores/notify";
import { currentVoiceSpeed, musicTrackOf, playQueue, voiceTrackOf } from "@/stores/player";
import { shownRows } from "./reading";

const SOUND_VOLUME = 0.9;

const isMusic = ({ file_url, file_name }: Row): boolean =>
  Boolean(file_url) && isAudioFile(file_name, file_url);

/** For the player an unsent message goes by its key: its id changes when it is sent. */
const inPlayer = (row: Row): Row => (row.delivery ? { ...row, id: row._key } : row);

/**
 * A voice message queues the later voice messages, a sound file queues all sound files of the chat. Of unsent ones only
 * the pressed one plays.
 */
export function play(state: WindowState, key: string, fromSeconds?: number): void {
  const rows = shownRows(state)
    .filter(({ delivery, _key }) => !delivery || _key === key)
    .map(inPlayer);
  const at = rows.findIndex(({ _key }) => _key === key);
  const row = rows[at];
  if (!row) return;
  if (!row.voice_url) {
    const music = rows.filter(isMusic);
    void playQueue(music.map(musicTrackOf), Math.max(0, music.indexOf(row)));
    return;
  }
  const voices = rows.slice(at).filter(({ voice_url }) => voice_url);
  const rate = currentVoiceSpeed();
  const queue = voices.map((voice) => ({ ...voiceTrackOf(voice, state.chatId), rate }));
  void playQueue(queue, 0, { at: fromSeconds });
}

/** Stops the message sound that is playing, whichever window started it. */
let stopSound = () => {};

/** Plays a message's sound until it ends, or until anything is pressed. */
export function playSound({ marks, conversation }: WindowState, key: string): void {
  const isPlaying = marks.get().playingSoundId === key;
  stopSound();
  const row = conversation.list.get()?.byKey.get(key);
  if (isPlaying || !row?.sound) return;

  const ended = new Cleanup();
  const end = () => ended.run();
  marks.set((held) => ({ ...held, playingSoundId: key }));
  ended.add(() =>
    marks.set((held) => (held.playingSoundId === key ? { ...held, playingSoundId: null } : held)),
  );
  const playing = playFile(mediaUrl(row.sound.url), { volume: SOUND_VOLUME, tap: true, onEnded: end });
  const stop = () => {
    end();
    void playing.then((silence) => silence());
  };
  const bubble = document.getElementById(rowId(row))?.querySelector("[data-bubble]");
  const onPress = ({ target }: Event) => {
    // a press on this message calls `playSound` again, which stops it: stopped here, it would start anew
    if (!bubble?.contains(target as Node)) stop();
  };
  ended.add(listen(window, "pointerdown", onPress, { capture: true }));
  stopSound = stop;
}
