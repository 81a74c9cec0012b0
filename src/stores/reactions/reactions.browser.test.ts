/*
 * Checks reaction toggling twice over: the plain list change against a table of cases, and the
 * whole sending against a stubbed `fetch` whose replies the test releases by hand. `list` plays
 * the store that holds the message's reactions, `react` taps, and `live` delivers a server event
 * in between. Pending taps stay in module state under the one message id "m", so a test has to let
 * its requests settle before it ends, or the next one starts with leftover wishes.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { raise } from "@/platform/events";
import { toasts } from "@/platform/toast";
import type { ReactionEntry } from "@/server/api/records";
import { type ReactionChoice, sendReaction, toggleReactionLocal, withOwnTaps } from ".";

const entry = (emoji: string, count: number, mine = false): ReactionEntry => ({ emoji, count, mine });
const fox = { url: "/media/fox.tgs", repaint: true };

it.each<[string, ReactionEntry[], ReactionChoice, ReactionEntry[]]>([
  ["the last own one vanishes", [entry("🔥", 1, true), entry("👍", 2)], { key: "🔥" }, [entry("👍", 2)]],
  ["an own one among others is taken back", [entry("🔥", 3, true)], { key: "🔥" }, [entry("🔥", 2)]],
  [
    "one joins others where it stands",
    [entry("🔥", 1), entry("👍", 1)],
    { key: "🔥" },
    [entry("🔥", 2, true), entry("👍", 1)],
  ],
  [
    "a new one goes last",
    [entry("👍", 1)],
    { key: "⭐", emoji: "⭐" },
    [entry("👍", 1), entry("⭐", 1, true)],
  ],
  [
    "a custom one brings its picture",
    [],
    { key: "ce:1", emoji: "", custom: fox },
    [{ emoji: "🙂", key: "ce:1", custom: fox, count: 1, mine: true }],
  ],
  [
    "a custom one is known by its key",
    [{ ...entry("🙂", 1), key: "ce:1" }, entry("🙂", 1)],
    { key: "🙂" },
    [{ ...entry("🙂", 1), key: "ce:1" }, entry("🙂", 2, true)],
  ],
])("%s", (_, before, choice, after) => {
  // The old list may still be held elsewhere, so toggling must build a new one and leave its input
  // as it was.
  const copy = structuredClone(before);
  expect(toggleReactionLocal(before, choice)).toEqual(after);
  expect(before).toEqual(copy);
});

/** Answers wait until the test gives them, by the emoji asked for. */
let answer: Record<string, (reactions: ReactionEntry[] | null) => void>;
let list: ReactionEntry[];
/**
 * Reads `list` when the change runs, not when the tap began, so overlapping taps build on one
 * another's results.
 */
const react = (emoji: string) => sendReaction("m", { key: emoji }, (change) => (list = change(list)));
/**
 * An own reaction ends with a plus: two thumbs with the user's among them read "👍2+".
 */
const shown = () => list.map(({ emoji, count, mine }) => `${emoji}${count}${mine ? "+" : ""}`).join(" ");
const live = (reactions: ReactionEntry[]) => {
  // Raised before the list changes, as pending sends note here that their reply may be outdated.
  raise("velk:reaction", { chat_id: "c", message_id: "m", reactions, at: 0 });
  list = withOwnTaps("m", reactions);
};

beforeEach(() => {
  localStorage.setItem("access_token", "token");
  answer = {};
  list = [entry("👍", 1)];
  vi.stubGlobal("fetch", async (_url: string, { body }: RequestInit) => {
    const { emoji } = JSON.parse(String(body));
    // A second request for the same emoji replaces the first one's resolver; a test that needs the
    // older one must keep it beforehand. Null turns into a 400 with an error text.
    const reactions = await new Promise<ReactionEntry[] | null>((resolve) => {
      answer[emoji] = resolve;
    });
    return reactions
      ? Response.json({ reactions })
      : Response.json({ error: "Подпишитесь" }, { status: 400 });
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  toasts.set([]);
});

it("takes over the server's list, order included", async () => {
  const done = react("🔥");
  expect(shown()).toBe("👍1 🔥1+");
  // The request goes out asynchronously: until then the resolver is undefined, the call throws,
  // and `waitFor` tries again.
  await vi.waitFor(() => answer["🔥"]!([entry("🔥", 4, true), entry("👍", 1)]));
  await done;
  expect(shown()).toBe("🔥4+ 👍1");
});

it("ends with both of two quick taps, whichever reply comes first", async () => {
  const done = [react("🔥"), react("😂")];
  // This reply lacks 🔥, which is still pending. Taken whole it would wipe that tap, so only 😂 is
  // settled from it.
  await vi.waitFor(() => answer["😂"]!([entry("👍", 1), entry("😂", 1, true)]));
  await done[1];
  answer["🔥"]!([entry("👍", 1), entry("🔥", 1, true)]);
  await done[0];
  expect(shown()).toBe("👍1 🔥1+ 😂1+");
});

it("takes back only what was refused, and says why", async () => {
  const done = [react("🔥"), react("😂")];
  await vi.waitFor(() => answer["🔥"]!(null));
  await done[0];
  expect(shown()).toBe("👍1 😂1+");
  expect(toasts.get().at(-1)?.text).toBe("Подпишитесь");
  // Changes nothing on the screen; it settles the second request so that no wish outlives the
  // test.
  answer["😂"]!([entry("👍", 1), entry("😂", 1, true)]);
  await done[1];
});

it("keeps what others did while a request was under way", async () => {
  const refused = react("🔥");
  await vi.waitFor(() => expect(answer["🔥"]).toBeDefined());
  live([entry("👍", 1), entry("🎉", 1)]);
  answer["🔥"]!(null);
  await refused;
  expect(shown()).toBe("👍1 🎉1");

  const late = react("😂");
  await vi.waitFor(() => expect(answer["😂"]).toBeDefined());
  live([entry("👍", 1), entry("🎉", 2), entry("😂", 1, true)]);
  // Older than the event before it: 🎉 stands at 1 here but 2 there, and the event's count has to
  // stay.
  answer["😂"]!([entry("👍", 1), entry("🎉", 1), entry("😂", 1, true)]);
  await late;
  expect(shown()).toBe("👍1 🎉2 😂1+");
});

it("keeps a tap on the screen while the answer to another comes, and takes it back when it is refused", async () => {
  const done = [react("🔥"), react("😂"), react("👍")];
  await vi.waitFor(() => expect(Object.keys(answer)).toHaveLength(3));
  const first = [entry("👍", 1), entry("🔥", 1, true)];
  // The event knows only 🔥 as the user's own; 👍 goes from 1 to 2 and 😂 is added again from the
  // pending taps.
  live(first);
  expect(shown()).toBe("👍2+ 🔥1+ 😂1+");
  answer["🔥"]!(first);
  await done[0];
  answer["😂"]!(null);
  await done[1];
  expect(shown()).toBe("👍2+ 🔥1+");
  // tapped twice, the second tap counts
  const late = answer["👍"]!;
  const again = react("👍");
  live([entry("👍", 2, true), entry("🔥", 1, true)]);
  expect(shown()).toBe("👍1 🔥1+");
  // Without this wait the next answer could go to the first tap's request.
  await vi.waitFor(() => expect(answer["👍"]).not.toBe(late));
  answer["👍"]!([entry("👍", 1), entry("🔥", 1, true)]);
  await again;
  // The first tap's reply comes last and still says 👍 is on. The tap count has moved from 1 to 2
  // since, so it no longer decides.
  late([entry("👍", 2, true), entry("🔥", 1, true)]);
  await Promise.all(done);
  expect(shown()).toBe("👍1 🔥1+");
});

it("asks again when its own request came twice, and minds no lost answer to what was told live", async () => {
  const put = [entry("👍", 1), entry("🔥", 1, true)];
  const done = react("🔥");
  await vi.waitFor(() => expect(answer["🔥"]).toBeDefined());
  const first = answer["🔥"]!;
  // A reply without 🔥 after a single tap that wanted it on makes `sendReaction` send the same
  // toggle once more.
  first([entry("👍", 1)]);
  await vi.waitFor(() => expect(answer["🔥"]).not.toBe(first));
  expect(shown()).toBe("👍1 🔥1+");
  answer["🔥"]!(put);
  await done;
  expect(shown()).toBe("👍1 🔥1+");

  const lost = react("😂");
  await vi.waitFor(() => expect(answer["😂"]).toBeDefined());
  // Marks 😂 as kept by the server, so the failure that follows neither removes it nor shows a
  // toast.
  live([...put, entry("😂", 1, true)]);
  answer["😂"]!(null);
  await lost;
  expect(shown()).toBe("👍1 🔥1+ 😂1+");
  expect(toasts.get()).toEqual([]);
});
