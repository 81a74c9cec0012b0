import { plural } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { cutText } from "@/platform/text";
import type { SoundToAdd } from "@/server/api";
import type { SoundPack } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { syncNotificationSounds } from "@/stores/notify";

const MOST_SOUNDS = 50;
export const LONGEST_TITLE = 64;

export const countSounds = ({ sounds_count, sounds = [] }: SoundPack): string =>
  plural(sounds_count ?? sounds.length, "{n} звук", "{n} звука", "{n} звуков");

/** After packs have come or gone: what was read before is old, and phones keep copies of the sounds. */
export function tellSoundsChanged(): void {
  forgetSharedReads();
  void syncNotificationSounds();
}

/** The id of the pack that a link leads to, wherever in the text it stands. */
export const packIdIn = (text: string): string | undefined => /\/sp\/([\da-f-]{36})/i.exec(text)?.[1];

const titleOf = ({ name }: File): string => cutText(name.replace(/\.[^.]+$/, ""), LONGEST_TITLE);

export interface NewSound extends SoundToAdd {
  id: string;
}

/** Adds files as sounds; those beyond the limit are left out. */
export const addSounds = (sounds: readonly NewSound[], files: readonly File[]): NewSound[] =>
  [...sounds, ...files.map((file) => ({ id: newUuid(), file, title: titleOf(file) }))].slice(0, MOST_SOUNDS);
