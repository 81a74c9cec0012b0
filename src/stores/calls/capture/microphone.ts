import { appLog } from "@/platform/log";
import { getAudioContext } from "@/stores/notify";
import { openUserMedia } from "@/stores/recorder";

export interface MicOpenResult {
  stream: MediaStream;
  /** Nothing can be heard: the stream is silent. */
  missing: boolean;
  /** The error's name. */
  reason?: string;
}

/** What devices there are, when the one that was wanted isn't to be had. */
export async function logMicProblem(reason: string): Promise<void> {
  try {
    const devices = await navigator.mediaDevices.enumerateDevices();
    const counts = ["audioinput", "audiooutput", "videoinput"].map(
      (kind) => `${kind}=${devices.filter((device) => device.kind === kind).length}`,
    );
    appLog.warn(`mic: ${reason}; устройств: ${counts.join(" ")}`);
  } catch (error) {
    appLog.warn(`mic: ${reason}; enumerateDevices: ${error instanceof Error ? error.message : error}`);
  }
}

/** A track that carries silence: the connection then has its place for a voice. */
export function silentAudioStream(): MediaStream {
  return getAudioContext()?.createMediaStreamDestination().stream ?? new MediaStream();
}

function withoutVoice(reason: string, logged = reason): MicOpenResult {
  void logMicProblem(logged);
  return { stream: silentAudioStream(), missing: true, reason };
}

/** Always gives a stream: whoever has no microphone can still listen. */
export async function openMicrophone(constraints: MediaTrackConstraints): Promise<MicOpenResult> {
  // plain pages of a local network have no capture at all
  if (!navigator.mediaDevices) return withoutVoice("NotFoundError");
  try {
    const stream = await openUserMedia({ audio: constraints });
    if (stream.getAudioTracks().length > 0) return { stream, missing: false };
  } catch (error) {
    return withoutVoice((error instanceof Error && error.name) || "Error");
  }
  return withoutVoice("NotFoundError", "нет аудиодорожки"); // not translated
}

const TEXTS = {
  refused:
    "Нет доступа к микрофону — вас не слышно. Разрешите его в настройках, а пока можно отвечать в чате",
  busy: "Микрофон занят другой программой — вас не слышно. Можно отвечать в чате",
  missing: "Микрофон не найден — вас не слышно. Можно отвечать в чате",
};

export function micMissingText(reason: string | undefined, translate: (text: string) => string): string {
  if (reason === "NotAllowedError" || reason === "SecurityError") return translate(TEXTS.refused);
  return translate(reason === "NotReadableError" ? TEXTS.busy : TEXTS.missing);
}
