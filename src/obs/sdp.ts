/**
 * Makes the page's answer ask the client for high quality. Viewers see the picture compressed a second time, and both
 * ends usually run on one computer, so there is no bandwidth to save.
 */

const OPUS = "maxaveragebitrate=128000";
/** In kbit/s. Begins high: browsers begin low and rise slowly. */
const VIDEO = "x-google-start-bitrate=3000;x-google-min-bitrate=1000;x-google-max-bitrate=8000";

const NEW_LINE = "\r\n";

export function boostOpus(sdp: string): string {
  const type = /^a=rtpmap:(\d+) opus\/48000/im.exec(sdp)?.[1];
  if (!type || sdp.includes("maxaveragebitrate")) return sdp;
  return sdp.replace(new RegExp(`^a=fmtp:${type} [^\\r\\n]*`, "m"), (line) => `${line};${OPUS}`);
}

export function boostVideo(sdp: string): string {
  const types = [...sdp.matchAll(/^a=rtpmap:(\d+) (?:VP8|VP9|H264|AV1)\/90000/gim)].map(([, type]) => type);
  return [...new Set(types)].reduce((raised: string, type) => {
    const parameters = new RegExp(`^a=fmtp:${type} [^\\r\\n]*`, "gm");
    if (parameters.test(raised)) {
      return raised.replace(parameters, (line) => (line.includes("x-google-") ? line : `${line};${VIDEO}`));
    }
    const codec = new RegExp(`^a=rtpmap:${type} [^\\r\\n]*`, "gm");
    return raised.replace(codec, (line) => `${line}${NEW_LINE}a=fmtp:${type} ${VIDEO}`);
  }, sdp);
}

/** Whether the other side sends anything: a call in which nobody gives what this page shows has no sound and no picture. */
export const carriesMedia = (sdp: string): boolean =>
  sdp
    .split(/\r?\n(?=m=)/)
    .slice(1)
    .some((section) => !/^a=(recvonly|inactive)$/m.test(section));
