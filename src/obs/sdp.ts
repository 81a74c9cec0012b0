/**
 * What the page's answer asks of the client. Viewers see everything a second time compressed, and both ends lie on
 * one computer as a rule: there is no reason to save.
 */

const OPUS = "maxaveragebitrate=128000";
/** In kbit/s; begins high, where browsers else begin low and rise slowly. */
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
