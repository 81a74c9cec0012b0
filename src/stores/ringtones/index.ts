/** What a call rings with: one of two own sounds, or one of the service's catalogue. */
import { after, Cleanup } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { api } from "@/server/api";
import type { NotificationSound } from "@/server/api/records";
import { mediaUrl } from "@/server/http";

const VOLUME = 0.8;
const PREVIEW_MS = 6000;
/** Stands before a catalogue sound's id in the profile's choice. */
const CATALOGUE = "sound:";

export interface Ringtone {
  /** As the profile keeps it; empty for the standard one. */
  id: string;
  readonly name: string;
  url: string;
}

export const RINGTONES: readonly Ringtone[] = [
  {
    id: "",
    get name() {
      return translate("Стандартный");
    },
    url: "/sounds/ringtone-default.mp3",
  },
  {
    id: "classic",
    get name() {
      return translate("Классический");
    },
    url: "/sounds/ringtone-classic.mp3",
  },
];
const [STANDARD] = RINGTONES as [Ringtone];

const ownRingtone = (choice: string | null | undefined): Ringtone | undefined =>
  RINGTONES.find(({ id }) => id === (choice ?? ""));

/** `name` is the catalogue's, when it is known. */
export function ringtoneLabel(choice: string | null | undefined, name?: string): string {
  const own = ownRingtone(choice);
  if (own) return own.name;
  return choice?.startsWith(CATALOGUE) ? name || translate("Из каталога") : STANDARD.name;
}

/** The catalogue's sound behind a choice; none when the choice isn't from there or the sound has left it. */
async function findSound(choice: string | null | undefined): Promise<NotificationSound | undefined> {
  if (!choice?.startsWith(CATALOGUE)) return undefined;
  const id = choice.slice(CATALOGUE.length);
  return (await api.getNotificationSounds()).find((sound) => String(sound.id) === id);
}

/** The choice for a sound of the catalogue; `soundIdOf` goes back. */
export const ringtoneOf = (soundId: string): string => CATALOGUE + soundId;
export const soundIdOf = (choice: string): string => choice.replace(CATALOGUE, "");

export const ringtoneName = async (choice: string): Promise<string | undefined> =>
  (await findSound(choice))?.name;

/** Never fails: a sound that has left the catalogue, or can't be asked for, rings as the standard one. */
export async function resolveRingtoneUrl(choice: string | null | undefined): Promise<string> {
  const sound = await findSound(choice).catch(() => undefined);
  return sound?.url ? mediaUrl(sound.url) : (ownRingtone(choice) ?? STANDARD).url;
}

function play(url: string, volume: number, isLooped: boolean): Cleanup {
  const player = new Audio(url);
  player.loop = isLooped;
  player.volume = volume;
  // browsers refuse sound on a page that nobody has touched yet
  void player.play().catch(() => {});
  const cleanup = new Cleanup();
  cleanup.add(() => {
    player.pause();
    // an empty address would ask for the page itself
    player.removeAttribute("src");
    player.load();
  });
  return cleanup;
}

/** Rings until undone. */
export function playRingtoneLoop(url: string, volume = VOLUME): () => void {
  const playing = play(url, volume, true);
  return () => playing.run();
}

/** A few seconds of it. */
export function previewRingtone(url: string): () => void {
  const playing = play(url, VOLUME, false);
  playing.add(after(PREVIEW_MS, () => playing.run()));
  return () => playing.run();
}
