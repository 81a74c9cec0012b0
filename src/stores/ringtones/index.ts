/** What a call rings with: one of two own sounds, or one of the service's catalogue. */
import { after, Cleanup } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { api } from "@/server/api";
import { mediaUrl } from "@/server/http";

const VOLUME = 0.8;
const PREVIEW_MS = 6000;
/** Before the id of a sound in the catalogue. */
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

/** Never fails: a sound that has left the catalogue, or can't be asked for, rings as the standard one. */
export async function resolveRingtoneUrl(choice: string | null | undefined): Promise<string> {
  const own = ownRingtone(choice);
  if (own || !choice?.startsWith(CATALOGUE)) return (own ?? STANDARD).url;
  const id = choice.slice(CATALOGUE.length);
  const sounds = await api.getNotificationSounds().catch(() => []);
  const sound = sounds.find((each) => String(each.id) === id);
  return sound?.url ? mediaUrl(sound.url) : STANDARD.url;
}

function play(url: string, volume: number, isLooped: boolean): Cleanup {
  const player = new Audio(url);
  player.loop = isLooped;
  player.volume = volume;
  // a page that nobody has touched yet may not sound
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
