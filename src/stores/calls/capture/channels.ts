/**
 * A connection's channels are known by their kind and order: the first audio channel is the voice, the first video
 * channel the camera, the second of each the shared screen's sound and picture.
 */
export const channelsOf = (connection: RTCPeerConnection, kind: "audio" | "video"): RTCRtpTransceiver[] =>
  connection.getTransceivers().filter(({ receiver }) => receiver.track.kind === kind);

const isSecond = (
  connection: RTCPeerConnection,
  transceiver: RTCRtpTransceiver | null | undefined,
  kind: "audio" | "video",
): boolean => Boolean(transceiver) && channelsOf(connection, kind)[1] === transceiver;

export const isScreenVideoTransceiver = (
  connection: RTCPeerConnection,
  transceiver?: RTCRtpTransceiver | null,
): boolean => isSecond(connection, transceiver, "video");

export const isScreenAudioTransceiver = (
  connection: RTCPeerConnection,
  transceiver?: RTCRtpTransceiver | null,
): boolean => isSecond(connection, transceiver, "audio");

/** Whether the other side takes video and can send it. */
export function sdpAcceptsVideo(sdp = ""): boolean {
  const section = sdp.split(/\r?\n(?=m=)/).find((part) => part.startsWith("m=video"));
  if (!section || section.startsWith("m=video 0 ")) return false;
  return section.includes("a=sendrecv") || !/a=(sendonly|recvonly|inactive)/.test(section);
}
