/** "user" is the front camera. */
export type CameraFacing = "user" | "environment";

const RETRY_MS = 300;

export const cameraConstraints = (facing: CameraFacing): MediaTrackConstraints => ({
  width: { ideal: 360 },
  height: { ideal: 360 },
  frameRate: { ideal: 24 },
  facingMode: facing,
});

/** Opens microphone or camera. A device that another program has just let go is busy for a moment. */
export async function openUserMedia(request: MediaStreamConstraints): Promise<MediaStream> {
  try {
    return await navigator.mediaDevices.getUserMedia(request);
  } catch (error) {
    const name = error instanceof Error ? error.name : "";
    if (name !== "NotReadableError" && name !== "AbortError") throw error;
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    return navigator.mediaDevices.getUserMedia(request);
  }
}

export function stopTracks(stream: MediaStream | null | undefined, kind?: "video"): void {
  for (const track of stream?.getTracks() ?? []) if (!kind || track.kind === kind) track.stop();
}

export const cameraIdOf = (stream: MediaStream): string | undefined =>
  stream.getVideoTracks()[0]?.getSettings().deviceId;

export async function listCameras(): Promise<MediaDeviceInfo[]> {
  return (await navigator.mediaDevices.enumerateDevices()).filter(({ kind }) => kind === "videoinput");
}

/** Opens the camera that looks the other way; where cameras don't say how they look, the next one. */
export async function openOtherCamera(
  facing: CameraFacing,
  current: string | undefined,
): Promise<MediaStream> {
  const stream = await openUserMedia({ video: cameraConstraints(facing) });
  if (!current || cameraIdOf(stream) !== current) return stream;
  const cameras = await listCameras().catch(() => []);
  const next = cameras[(cameras.findIndex(({ deviceId }) => deviceId === current) + 1) % cameras.length];
  if (!next || next.deviceId === current) return stream;
  stopTracks(stream);
  const { facingMode: _, ...constraints } = cameraConstraints(facing);
  return openUserMedia({ video: { ...constraints, deviceId: { exact: next.deviceId } } });
}
