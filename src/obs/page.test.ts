/*
 * Checks the parts of the page that need no DOM: the link becomes options and these become wishes,
 * tiles are placed, SDP text is rewritten, and the page's state becomes one message or none.
 * Everything under test is a plain function from input to result, so the tests share no state, and
 * each table row runs as a test of its own.
 */
import { expect, it } from "vitest";
import { grid } from "./grid";
import { readOptions, wishesOf } from "./options";
import { boostOpus, boostVideo, carriesMedia } from "./sdp";
import { type PageState, pickStatus } from "./status";

/**
 * Passes just the three fields of Location that readOptions takes; `place` matters only where the
 * link has no `ws`.
 */
const read = (link: string, place = { protocol: "https:", host: "ovk.invalid" }) =>
  readOptions({ hash: `#${link}`, ...place });

it("reads the link, also what people wrote into it by hand", () => {
  // A plus has to be written as %2B, because URLSearchParams reads a bare + as a space. The slash
  // at the end of `ws` goes, as main.ts appends its own path with one.
  expect(read("key=k%2B1&peer=u1&view=video&lang=ko&fit=contain&names=0&audio=0&ws=ws://other/ws/")).toEqual({
    key: "k+1",
    peer: "u1",
    view: "video",
    lang: "ko",
    isWhole: true,
    hasNames: false,
    hasSound: false,
    ws: "ws://other/ws",
  });
  // Unknown words count as absent: `view` and `names` become null, `lang` becomes ru.
  expect(read("view=all&lang=de&names=2", { protocol: "http:", host: "here:5173" })).toEqual({
    key: "",
    peer: null,
    view: null,
    lang: "ru",
    isWhole: false,
    hasNames: null,
    hasSound: true,
    ws: "ws://here:5173/ws",
  });
});

it.each([
  ["", { audio: true, screen_audio: false }],
  ["peer=u1&view=avatars", { want: "u1", audio: true, screen_audio: false }],
  ["view=video&audio=0", { video: "cam", audio: false, screen_audio: false }],
  ["view=screen", { video: "screen", audio: false, screen_audio: true }],
  ["view=screen&audio=0", { video: "screen", audio: false, screen_audio: false }],
])("asks the client for what %j shows", (link, wishes) => {
  expect(wishesOf(read(link))).toEqual({ want: null, ...wishes });
});

/** Columns and rows, then each tile as "left top width height". */
const places = (n: number, width: number, height: number) =>
  grid(n, width, height).map((rect) => [rect.x, rect.y, rect.width, rect.height].map(Math.round).join(" "));

// Three in 1600 by 900: one column allows tiles of 533 by 300, two columns 800 by 450, three again
// 533 by 300, so two win. The last row holds a single tile, which starts at (1600 - 800) / 2 =
// 400. Two people in the same window get 800 by 450 either way, and the later candidate, two
// columns, wins the tie.
it.each([
  [1, 1600, 900, ["0 0 1600 900"]],
  [2, 1600, 900, ["0 225 800 450", "800 225 800 450"]],
  [2, 900, 1600, ["0 294 900 506", "0 800 900 506"]],
  [3, 1600, 900, ["0 0 800 450", "800 0 800 450", "400 450 800 450"]],
  [0, 1600, 900, []],
])("places %i tiles in %i by %i", (n, width, height, expected) => {
  expect(places(n, width, height)).toEqual(expected);
});

const lines = (...text: string[]) => text.map((line) => `${line}\r\n`).join("");
const VIDEO = "x-google-start-bitrate=3000;x-google-min-bitrate=1000;x-google-max-bitrate=8000";

it("raises what it receives, and leaves what is raised", () => {
  const sdp = lines(
    "m=audio 9 UDP/TLS/RTP/SAVPF 111 9",
    "a=rtpmap:111 OPUS/48000/2",
    "a=fmtp:111 minptime=10",
    "a=fmtp:1110 other",
    "m=video 9 UDP/TLS/RTP/SAVPF 96 97 98",
    "a=rtpmap:96 VP8/90000",
    "a=rtpmap:97 rtx/90000",
    "a=fmtp:97 apt=96",
    "a=rtpmap:98 h264/90000",
    "a=fmtp:98 profile=1",
  );
  // Payload type 1110 stays as it is, because the pattern wants a space right after 111. VP8 has
  // no fmtp line, so one is added below its rtpmap; rtx is no codec to raise.
  const raised = boostVideo(boostOpus(sdp));
  expect(raised).toBe(
    lines(
      "m=audio 9 UDP/TLS/RTP/SAVPF 111 9",
      "a=rtpmap:111 OPUS/48000/2",
      "a=fmtp:111 minptime=10;maxaveragebitrate=128000",
      "a=fmtp:1110 other",
      "m=video 9 UDP/TLS/RTP/SAVPF 96 97 98",
      "a=rtpmap:96 VP8/90000",
      `a=fmtp:96 ${VIDEO}`,
      "a=rtpmap:97 rtx/90000",
      "a=fmtp:97 apt=96",
      "a=rtpmap:98 h264/90000",
      `a=fmtp:98 profile=1;${VIDEO}`,
    ),
  );
  // Both functions look for their own parameters before they append, so a second pass changes
  // nothing.
  expect(boostVideo(boostOpus(raised))).toBe(raised);
  expect(boostOpus(lines("a=rtpmap:8 PCMA/8000"))).toBe(lines("a=rtpmap:8 PCMA/8000"));
});

// A section without a direction line counts as sending, since SDP then means sendrecv. What stands
// before the first m= line is no section, so the first row brings nothing.
it.each([
  [["v=0"], false],
  [["v=0", "m=audio 9", "a=recvonly"], false],
  [["v=0", "m=audio 9", "a=inactive", "m=video 9", "a=sendonly"], true],
  [["v=0", "m=audio 9"], true],
])("knows whether %j brings anything", (sdp, expected) => {
  expect(carriesMedia(lines(...sdp))).toBe(expected);
});

/**
 * The state in which nothing is said; each row below changes only what its message depends on.
 */
const PLAYING: PageState = {
  needClick: false,
  isOnline: true,
  hasOwner: true,
  connection: "connected",
  streams: 1,
  wantsVideo: false,
  isSilent: false,
};

it.each<[string | null, Partial<PageState>]>([
  [null, {}],
  [null, { streams: 0, wantsVideo: true }],
  // a person's link while they are away: viewers must not read that something is wrong
  [null, { streams: 0, connection: "new", isSilent: true }],
  ["connecting", { streams: 0 }],
  ["connecting", { streams: 0, connection: "new" }],
  ["failed", { connection: "failed" }],
  ["waiting", { hasOwner: false, connection: null, streams: 0 }],
  ["reconnect", { isOnline: false }],
  ["noClick", { needClick: true, isOnline: false }],
])("says %s", (text, changes) => {
  // The order inside pickStatus counts: the last row is offline as well, yet the missing click is
  // named first.
  expect(pickStatus({ ...PLAYING, ...changes })?.text ?? null).toBe(text);
});
