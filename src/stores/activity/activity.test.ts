/*
 * Runs the activity store, its phrases and the sender on a fake clock, with chance pinned where a
 * result depends on it. Store and sender keep their state in module variables, so their tests
 * reset the module registry and import afresh, which keeps one test's entries from reaching the
 * next.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { loadDictionary, setLanguage } from "@/platform/i18n";
import { ACTIVITY_PHRASES, type ActivityEntry, type ActivityKind, activityText, pickActivityPhrase } from ".";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe("the store", () => {
  /** The store without a screen: what the hook reads, and how often it would draw. */
  async function openStore() {
    // Without the reset, the store would still hold the entries and the sweep timer of an earlier
    // test.
    vi.resetModules();
    const { ingestActivity, activities } = await import("./store");
    let draws = 0;
    activities.subscribe(() => {
      draws += 1;
    });
    const say = (userId: string, kind: ActivityKind | null) =>
      ingestActivity({ chatId: "c", userId, username: userId, kind });
    return { say, entries: () => activities.get().get("c") ?? [], draws: () => draws };
  }
  // The fake clock also moves Date.now(), which the store compares with until and swapAt.
  beforeEach(() => void vi.useFakeTimers());

  it("ends an activity that nobody confirms, and then rests", async () => {
    const { say, entries } = await openStore();
    say("boris", "typing");
    // An entry lives 7000 ms and is swept each 1000 ms, so it is there at 6000 and gone by 8000.
    vi.advanceTimersByTime(6000);
    expect(entries()).toHaveLength(1);
    vi.advanceTimersByTime(2000);
    expect(entries()).toHaveLength(0);
    // The sweep stops itself once no chat has entries left.
    expect(vi.getTimerCount()).toBe(0);
  });

  it("draws nothing while somebody just goes on, but a new phrase now and then", async () => {
    // 0.5 isn't below 0.5, so the draw is playful, and the swap is due after 3500 + 0.5 * 3000 =
    // 5000 ms.
    vi.spyOn(Math, "random").mockReturnValue(0.5); // the first playful phrase after 5 s
    const { say, entries, draws } = await openStore();
    say("boris", "typing");
    const [{ phrase } = { phrase: "" }] = entries();
    // A frame of the same kind changes the entry in place, so subscribers aren't called.
    for (let frame = 0; frame < 2; frame++) {
      vi.advanceTimersByTime(2000);
      say("boris", "typing");
    }
    expect([draws(), entries()[0]?.phrase]).toEqual([1, phrase]);
    // At 5000 ms the sweep swaps the phrase. The pinned draws repeat the current one six times, so
    // the plain one is taken.
    vi.advanceTimersByTime(1000);
    expect(draws()).toBe(2);
  });

  it("keeps people in the order in which they began", async () => {
    const { say, entries } = await openStore();
    say("boris", "typing");
    say("mina", "typing");
    // A new kind replaces the entry where it stands, so boris stays ahead of mina.
    say("boris", "voice");
    const kinds = () => entries().map(({ userId, kind }) => `${userId} ${kind}`);
    expect(kinds()).toEqual(["boris voice", "mina typing"]);
    expect(ACTIVITY_PHRASES.voice).toContain(entries()[0]?.phrase);
    // Stopping only shortens the entry's life to 80 ms; after 100 ms it is gone, and boris then
    // starts again at the end.
    say("boris", null);
    say("nobody", null);
    vi.advanceTimersByTime(100);
    say("boris", "video");
    expect(kinds()).toEqual(["mina typing", "boris video"]);
    say("mina", null);
    vi.advanceTimersByTime(100);
    expect(kinds()).toEqual(["boris video"]);
    // Imported here because the reset gave the store its own copy of the blocked list; one
    // imported at the top would be another. Blocking alone removes nothing: the next frame from
    // boris does.
    (await import("@/stores/blocked")).setBlockedLocal("boris", true);
    say("boris", "typing");
    expect(kinds()).toEqual([]);
  });
});

it("finds another phrase, and the plain one when luck fails", () => {
  for (let draw = 0; draw < 50; draw++) {
    expect(ACTIVITY_PHRASES.voice).toContain(pickActivityPhrase("voice", "записывает подкаст"));
  }
  // 0.1 makes each draw plain, which is the current phrase, so the draws run out and it comes back
  // unchanged.
  vi.spyOn(Math, "random").mockReturnValue(0.1);
  expect(pickActivityPhrase("voice", "записывает голосовое")).toBe("записывает голосовое");
});

it("reads like a sentence in a group and like a state with one person", async () => {
  const entry = (username: string) => ({ username, phrase: "печатает" }) as ActivityEntry;
  const [boris, mina] = [entry("boris"), entry("mina")];
  expect(activityText([], true)).toBeNull();
  expect(activityText([boris], false)).toBe("печатает…");
  expect(activityText([boris, mina], true)).toBe("boris печатает… и ещё 1");
  await loadDictionary("en");
  setLanguage("en");
  expect(activityText([boris], false)).toBe("typing…");
  expect(activityText([boris, mina], true)).toBe("boris is typing… and 1 more");
  // The language is shared by the whole module, so it is put back for later tests.
  setLanguage("ru");
});

it("tells the others no more often than they need to hear it", async () => {
  vi.useFakeTimers();
  vi.resetModules();
  const sent: string[] = [];
  let isOpen = true;
  vi.stubGlobal(
    "document",
    Object.assign(new EventTarget(), { documentElement: {}, getElementById: () => null }),
  );
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("navigator", { userAgent: "" });
  vi.stubGlobal(
    "WebSocket",
    class {
      /**
       * 1 is an open WebSocket and 3 a closed one.
       */
      get readyState() {
        return isOpen ? 1 : 3;
      }
      send(text: string) {
        const { chat, kind, type } = JSON.parse(text);
        if (type === "activity") sent.push(`${chat} ${kind}`);
      }
      close() {}
    },
  );
  const socket = await import("@/server/socket");
  const { sendActivity } = await import("./sending");
  sendActivity("c", "typing"); // nowhere to go yet: not remembered
  socket.connectUserSocket("anna");
  await vi.advanceTimersByTimeAsync(0);
  // Nothing was said in this chat yet, so there is nothing to stop and no frame goes out.
  sendActivity("c", "stop");
  sendActivity("c", "typing");
  sendActivity("c", "typing");
  sendActivity("d", "typing");
  sendActivity("c", "voice");
  sendActivity("c", "stop");
  sendActivity("c", "stop");
  sendActivity("c", "typing");
  // Exactly 3000 ms is no longer under the repeat limit, so typing may be said again.
  vi.advanceTimersByTime(3000);
  isOpen = false;
  // Due but unconnected: it isn't noted as sent, which lets the same call go through once the
  // socket is open.
  sendActivity("c", "typing");
  isOpen = true;
  sendActivity("c", "typing");
  expect(sent).toEqual(["c typing", "d typing", "c voice", "c stop", "c typing", "c typing"]);
  socket.disconnectUserSocket();
});
