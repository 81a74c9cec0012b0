import { api } from "@/server/api";
import type { PlayerTrack } from "./state";

/** Adds a track to the user's own playlist; true when it was there before. */
export async function addTrackToMyMusic({ id, source, token }: PlayerTrack): Promise<boolean> {
  const reply = await (source === "message"
    ? api.addTrackFromMessage(id)
    : api.addTrackFromPublic(id, token));
  return reply.already === true;
}
