export type RecordingKind = "audio" | "video";

const VIDEO = ["video/mp4", "video/webm;codecs=vp8,opus", "video/webm"];
const AUDIO = ["audio/webm;codecs=opus", "audio/mp4", "audio/webm"];
/** These browsers play their own container most reliably. */
const WEBKIT_AUDIO = ["audio/mp4", "audio/webm;codecs=opus", "audio/webm"];

const isWebKit = (userAgent: string) =>
  /AppleWebKit/.test(userAgent) && !/Chrome|Chromium|Edg/.test(userAgent);

/** The container to record in; undefined leaves it to the browser. */
export function chooseContainer(
  kind: RecordingKind,
  isSupported: (type: string) => boolean = (type) => MediaRecorder.isTypeSupported(type),
  userAgent = navigator.userAgent,
): string | undefined {
  const types = kind === "video" ? VIDEO : isWebKit(userAgent) ? WEBKIT_AUDIO : AUDIO;
  return types.find(isSupported);
}

/** Looks only for a part of the type: browsers add codecs to it. */
export function extensionOf(kind: RecordingKind, type: string): string {
  if (type.includes("mp4")) return kind === "video" ? "mp4" : "m4a";
  return type.includes("ogg") ? "ogg" : "webm";
}
