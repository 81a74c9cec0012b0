/*
 * Sends voice and video recordings. `draw` shows the recording from a local address and keeps it
 * in the row's `source`; `upload` and `post` read it from there and branch on its kind. The order
 * is upload, then post, since the message carries the address that the upload gave.
 */
import { appLog } from "@/platform/log";
import { api } from "@/server/api";
import type { Content, Recording, Row } from "../types";
import type { Courier } from "./courier";

type RecordingContent = Extract<Content, { recording: unknown }>;

const recordingOf = ({ source }: Row): Recording => source as Recording;

export const recordingCourier: Courier<RecordingContent> = {
  isInTurn: false,
  isGivenBack: false,
  draw({ recording }) {
    const { file, kind, seconds, mirror, flip } = recording;
    // Lets the row play the recording before the server has it. This address is never sent: `post`
    // takes its own from the upload.
    const url = URL.createObjectURL(file);
    return [
      {
        ...(kind === "video"
          ? { video_url: url, video_duration: seconds, video_mirror: mirror, video_flip: flip }
          : { voice_url: url, voice_duration: seconds }),
        source: recording,
        delivery: { state: "uploading", percent: 0 },
      },
    ];
  },
  async upload(copy, onProgress, signal) {
    const { file, kind } = recordingOf(copy);
    // Audio has an upload call of its own; video goes through the general one, with null for
    // compression.
    if (kind === "audio") return api.uploadVoice(file, onProgress, signal);
    appLog.info(`recording upload start video ${Math.round(file.size / 1024)}KB`);
    const uploaded = await api.uploadFile(file, null, onProgress, false, signal);
    appLog.info("recording upload ok video");
    return uploaded;
  },
  post({ chatId, copy, replyToId, file, options }) {
    const { kind, seconds, mirror, flip } = recordingOf(copy);
    const url = file?.file_url ?? "";
    const message = { chat: chatId, client_id: copy._key, reply_to_id: replyToId };
    return kind === "video"
      ? api.sendMessageWithVideo.with(options)({ ...message, video: { url, seconds, mirror, flip } })
      : api.sendMessageWithVoice.with(options)({ ...message, voice: { url, seconds } });
  },
};
