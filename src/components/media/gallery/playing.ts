/*
 * Turns the loaded rows of a media tab into a player queue. playRows finds where to start, trackOf
 * maps each row in the same order, so an index into the rows is also an index into the queue.
 */
import { withoutExtension } from "@/platform/files";
import type { Message } from "@/server/api/records";
import { type PlayerTrack, playQueue } from "@/stores/player";
import type { ChatMediaTab } from "./tabs";
import { nameOf } from "./texts";

function trackOf(row: Message, tab: ChatMediaTab, chatId: string): PlayerTrack {
  const common = { id: row.id, artist: row.sender?.username, source: "message", chatId } as const;
  if (tab === "voice") {
    const duration = row.voice_duration ?? undefined;
    // Only voice tracks carry a kind and a duration here, and their title keeps its text whole.
    return { ...common, kind: "voice", raw: row.voice_url ?? "", title: nameOf(row, tab), duration };
  }
  return { ...common, raw: row.file_url ?? "", title: withoutExtension(nameOf(row, tab)) };
}

/** Plays the whole tab as far as it is loaded, from this row on. */
export function playRows(rows: readonly Message[], id: string, tab: ChatMediaTab, chatId: string): void {
  // An id that isn't among the rows gives -1, which is raised to 0: the queue then starts at its
  // first track.
  const start = rows.findIndex((row) => row.id === id);
  void playQueue(
    rows.map((row) => trackOf(row, tab, chatId)),
    Math.max(0, start),
  );
}
