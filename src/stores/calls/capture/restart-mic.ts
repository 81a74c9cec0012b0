import { raise } from "@/platform/events";
import { micConstraints, openUserMedia } from "@/stores/recorder";
import { feedAutotune } from "../autotune";

const open = (audio: MediaTrackConstraints | boolean): Promise<MediaStream> => openUserMedia({ audio });

/**
 * Opens the microphone anew with the saved settings while a call goes on. The old one stops only when the new one is
 * open, or when the device can't be held twice. Fails when there is no microphone any more. One that opens after
 * `signal` is stopped at once.
 */
export async function restartMicTrack(
  stream: MediaStream,
  connections: () => readonly RTCPeerConnection[],
  signal: AbortSignal,
): Promise<void> {
  const [old] = stream.getAudioTracks();
  if (!old) return;
  const opened = await open(micConstraints()).catch(() => {
    if (signal.aborted) return null;
    // some devices can be held only once
    old.stop();
    return open(true);
  });
  if (!opened) return;
  const [next] = opened.getAudioTracks();
  if (signal.aborted || !next) {
    for (const track of opened.getTracks()) track.stop();
    if (!next && !signal.aborted) throw new DOMException("no audio", "NotFoundError");
    return;
  }
  // the user may have muted the old one while this one opened
  next.enabled = old.enabled;
  stream.removeTrack(old);
  stream.addTrack(next);
  if (!feedAutotune(old, next)) {
    const senderOf = (connection: RTCPeerConnection) =>
      connection.getSenders().find(({ track }) => track === old) ??
      connection.getSenders().find(({ track }) => track?.kind === "audio");
    // the connection of somebody who is leaving may refuse the track: the others must get it all the same
    const give = (connection: RTCPeerConnection) => senderOf(connection)?.replaceTrack(next);
    await Promise.allSettled(connections().map(give));
  }
  old.stop();
  if (signal.aborted) next.stop();
  else raise("velk:mic-track");
}
