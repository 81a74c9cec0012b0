import type { Row } from "../types";

/** Where the file of a copy lies on this device until the server has it. */
export function localUrlOf({ file_url, voice_url, video_url }: Row): string | undefined {
  return [file_url, voice_url, video_url].find((url) => url?.startsWith("blob:")) ?? undefined;
}
