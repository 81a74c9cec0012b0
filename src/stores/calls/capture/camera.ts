import { openUserMedia } from "@/stores/recorder";

export interface CameraOpenResult {
  stream: MediaStream;
  /** It looks at the user. */
  front: boolean;
  /** The device has more than one. */
  canFlip: boolean;
}

const PHONE = /android|iphone|ipad/i;
const BACK = /back|rear|environment|задн/i;

async function listCameras(): Promise<MediaDeviceInfo[]> {
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => []);
  return (devices ?? []).filter(({ kind }) => kind === "videoinput");
}

/**
 * Opens the camera for a call. Phones tell their cameras by where they look; elsewhere `deviceIdx` goes through them
 * one by one, since a second camera on a desk may look anywhere.
 */
export async function openCameraStream(wanted: {
  front: boolean;
  deviceIdx: number;
}): Promise<CameraOpenResult> {
  const cameras = await listCameras();
  // names are there only after somebody has allowed the camera once
  const isByDevice =
    cameras.length > 1 && cameras.every(({ label }) => label) && !PHONE.test(navigator.userAgent);
  const device = cameras[wanted.deviceIdx % cameras.length];
  const stream = await openUserMedia({
    video: {
      width: { ideal: 1280 },
      height: { ideal: 720 },
      frameRate: { ideal: 30 },
      ...(isByDevice && device
        ? { deviceId: { exact: device.deviceId } }
        : { facingMode: wanted.front ? "user" : "environment" }),
    },
  });
  const label = stream.getVideoTracks()[0]?.label ?? "";
  return {
    stream,
    front: isByDevice ? !BACK.test(label) : wanted.front,
    canFlip: (await listCameras()).length > 1,
  };
}
