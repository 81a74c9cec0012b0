/*
 * Checks, without a connection, what a broadcast page is opened with and told: its link, the
 * tracks picked for it and its roster. Tracks are plain objects with an id and a ready state, so
 * no media is needed. One call of three people serves both the selection cases and the roster
 * test.
 */
import { afterEach, expect, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { obsLink } from "./link";
import { type ObsSource, type ObsWishes, rosterOf, sourcesFor, wantedSenders } from "./sending";

afterEach(() => vi.unstubAllGlobals());

it("links lead to the client's own host, or from an app to the public one", async () => {
  // The plus sign must arrive as %2B, since a bare one in URL parameters is read back as a space.
  const links = () => [obsLink("k+1"), obsLink("k", "u1", "cam"), obsLink("k", null, "screen")];
  vi.stubGlobal("location", { protocol: "http:", origin: "http://here:5173" });
  expect(links()).toEqual([
    "http://here:5173/obs.html#key=k%2B1",
    "http://here:5173/obs.html#key=k&peer=u1&view=video",
    "http://here:5173/obs.html#key=k&view=screen",
  ]);
  // With a protocol other than http or https the link takes the public host; this origin would
  // otherwise show up in it as the text "null".
  vi.stubGlobal("location", { protocol: "app:", origin: "null" });
  await setLanguage("ko");
  expect(obsLink("k", null, "screen")).toBe("https://ovk.invalid/obs.html#key=k&view=screen&lang=ko");
  await setLanguage("ru");
});

const track = (id: string, readyState = "live") => ({ id, readyState }) as MediaStreamTrack;

/**
 * Boris has a camera track that is switched off, which still counts as a track to send. Lena's
 * voice has ended and her screen sound has no screen, so she gives nothing.
 */
const CALL: ObsSource[] = [
  {
    id: "boris",
    name: "Борис",
    avatarUrl: "https://media.invalid/b.png",
    track: track("b-voice"),
    video: track("b-cam"),
    videoOn: false,
    screen: track("b-screen"),
    screenAudio: track("b-sound"),
  },
  { id: "lena", name: "Лена", track: track("l-voice", "ended"), screenAudio: track("l-sound") },
  { id: "anna", name: "Анна", self: true, track: track("a-voice"), video: track("a-cam"), videoOn: true },
];

// Each row holds a title, the changed wishes, the expected "key track-id" pairs in order, and the
// people left in the roster. Anna stays in it for a screen page although she shares none.
it.each<[string, Partial<ObsWishes>, string[], string[]]>([
  ["sound", {}, ["boris b-voice", "anna a-voice"], ["boris", "anna"]],
  [
    "cameras",
    { video: "cam" },
    ["boris b-voice", "boris#cam b-cam", "anna a-voice", "anna#cam a-cam"],
    ["boris", "anna"],
  ],
  [
    "the screen",
    { video: "screen", audio: false, screenAudio: true },
    ["boris#screen b-screen", "boris#screen-audio b-sound"],
    ["boris", "anna"],
  ],
  [
    "the screen without sound",
    { video: "screen", audio: false },
    ["boris#screen b-screen"],
    ["boris", "anna"],
  ],
  ["one person", { want: "anna" }, ["anna a-voice"], ["anna"]],
  ["one person who gives nothing", { want: "lena" }, [], []],
])("a page for %s gets this", (_, changes, senders, people) => {
  const wishes: ObsWishes = { want: null, video: null, audio: true, screenAudio: false, ...changes };
  const sources = sourcesFor(CALL, wishes);
  expect(wantedSenders(sources, wishes).map(({ key, track: { id } }) => `${key} ${id}`)).toEqual(senders);
  expect(rosterOf(sources, (key) => key).map(({ id }) => id)).toEqual(people);
});

// The whole call goes in unfiltered, so Lena appears here: leaving people out is up to sourcesFor.
it("the roster says where the page finds whom, and whose camera is off", () => {
  expect(rosterOf(CALL, (key) => `stream of ${key}`)).toEqual([
    {
      id: "boris",
      name: "Борис",
      avatar: "https://media.invalid/b.png",
      stream: "stream of boris",
      self: false,
      video: false,
      screen: "stream of boris#screen",
    },
    expect.objectContaining({ id: "lena", avatar: null, screen: null }),
    expect.objectContaining({ id: "anna", self: true, video: true }),
  ]);
});
