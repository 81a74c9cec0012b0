import { desktopBridge } from "@/platform/host";

/** The type library doesn't know these yet. */
interface ScreenAudio extends MediaTrackConstraints {
  restrictOwnAudio?: boolean;
}
interface ScreenOptions extends DisplayMediaStreamOptions {
  systemAudio?: "include" | "exclude";
  audio?: boolean | ScreenAudio;
}

const VIDEO = { frameRate: { ideal: 15, max: 30 } };
/** The computer's sound as it is, without the call itself in it. */
const SOUND: ScreenOptions = {
  audio: {
    echoCancellation: false,
    noiseSuppression: false,
    autoGainControl: false,
    restrictOwnAudio: true,
    // @ts-expect-error: stands among the track's constraints where browsers know it
    suppressLocalAudioPlayback: false,
  },
  systemAudio: "include",
};

/** The user has refused the browser's question, or closed it: they aren't asked again. */
const isUsersWord = (error: unknown): boolean =>
  error instanceof Error && (error.name === "NotAllowedError" || error.name === "AbortError");

const ask = (options: ScreenOptions): Promise<MediaStream> =>
  navigator.mediaDevices.getDisplayMedia({ video: VIDEO, ...options });

/**
 * Lets the user choose a screen, a window or a tab. Call it in the same turn as the press: some browsers refuse when
 * that is too long ago.
 */
export async function openScreenCapture(): Promise<MediaStream> {
  const shell = desktopBridge();
  const withSound = !shell || Boolean(shell.screenAudio);
  let stream: MediaStream;
  try {
    stream = await ask(withSound ? SOUND : { audio: false });
  } catch (error) {
    if (!withSound || isUsersWord(error)) throw error;
    stream = await ask({ audio: false });
  }
  const [video] = stream.getVideoTracks();
  if (!video) {
    for (const track of stream.getTracks()) track.stop();
    throw new DOMException("no video", "NotFoundError");
  }
  // letters stay sharp; a browser that doesn't know the hint ignores it
  video.contentHint = "detail";
  return stream;
}

export function screenShareSupported(): boolean {
  if (!navigator.mediaDevices?.getDisplayMedia) return false;
  const shell = desktopBridge();
  return !shell || Boolean(shell.onScreenPick);
}

async function limit(
  sender: RTCRtpSender,
  encoding: Partial<RTCRtpEncodingParameters>,
  more: Partial<RTCRtpSendParameters> = {},
): Promise<void> {
  try {
    const parameters = sender.getParameters();
    const [first = {}, ...rest] = parameters.encodings ?? [];
    await sender.setParameters({
      ...parameters,
      ...more,
      encodings: [{ ...first, ...encoding } as RTCRtpEncodingParameters, ...rest],
    });
  } catch {
    // then the browser's own limits hold
  }
}

/** A screen is read: it loses frames before it loses sharpness. */
export const applyScreenVideoParams = (sender: RTCRtpSender): Promise<void> =>
  limit(sender, { maxBitrate: 2_500_000, maxFramerate: 15 }, {
    degradationPreference: "maintain-resolution",
  } as Partial<RTCRtpSendParameters>);

export const applyScreenAudioParams = (sender: RTCRtpSender): Promise<void> =>
  limit(sender, { maxBitrate: 128_000 });
