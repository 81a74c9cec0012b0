/*
 * Checks how notifications are shown, asked for and dismissed on browsers, desktop shells and
 * phones, and how sounds are copied to a phone. The tests call load() with the host they need,
 * which stubs the globals and returns a fresh copy of the module, so flags such as "already asked"
 * start anew. What the code did is read from FakeNotification's static fields or from arrays that
 * the fake plugins fill. Those static fields outlast a load() and are reset before each test only.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

class FakeNotification {
  static permission = "granted";
  static asked = 0;
  static shown: FakeNotification[] = [];
  /**
   * Counts the question but leaves the permission as it was, so a second question would be counted
   * too.
   */
  static async requestPermission() {
    FakeNotification.asked += 1;
  }
  onclick = () => {};
  isOpen = true;
  constructor(
    readonly title: string,
    readonly options: object,
  ) {
    FakeNotification.shown.push(this);
  }
  close() {
    this.isOpen = false;
  }
}

let page: EventTarget;

/**
 * Leaving out a host field stubs that global as undefined, so load() without arguments is a plain
 * browser. The navigator has no permissions object, so the code falls back to reading
 * Notification.permission.
 */
async function load(host: { phone?: object; bridge?: object; userActivation?: object } = {}) {
  vi.resetModules();
  page = new EventTarget();
  vi.stubGlobal("window", Object.assign(page, { focus: () => {} }));
  vi.stubGlobal("navigator", { userAgent: "", userActivation: host.userActivation });
  vi.stubGlobal("CapacitorCustomPlatform", host.phone);
  vi.stubGlobal("desktopBridge", host.bridge);
  return import("./index");
}

beforeEach(() => {
  Object.assign(FakeNotification, { permission: "granted", asked: 0, shown: [] });
  vi.stubGlobal("Notification", FakeNotification);
});
afterEach(() => void vi.unstubAllGlobals());

const message = (onClick = () => {}) => ({ title: "boris", body: "hi", tag: "c", avatar: "/b", onClick });

it("shows a notification of the browser, which opens its chat", async () => {
  const { showLocalNotification } = await load();
  const onClick = vi.fn();
  showLocalNotification({ ...message(onClick), silent: true });
  const [shown] = FakeNotification.shown;
  expect(shown).toMatchObject({ title: "boris", options: { body: "hi", tag: "c", silent: true } });
  shown?.onclick();
  expect([onClick.mock.calls.length, shown?.isOpen]).toEqual([1, false]);
});

// Both messages carry the tag "c", so the second click handler replaces the first under that id.
// The first click on the toast takes the handler out, and the second finds none. The shell's
// callback is bound once however many toasts are shown.
it("leaves it to the desktop shell, whose toast opens the newest message's chat once", async () => {
  const toasts: unknown[] = [];
  let click = (_chatId: string) => {};
  const bridge = {
    platform: "win32",
    notify: async (toast: unknown) => void toasts.push(toast),
    onOpenChat: vi.fn((callback: typeof click) => {
      click = callback;
    }),
  };
  const { showLocalNotification } = await load({ bridge });
  const [first, second] = [vi.fn(), vi.fn()];
  showLocalNotification(message(first));
  showLocalNotification(message(second));
  click("c");
  click("c");
  expect(toasts[0]).toEqual({ title: "boris", body: "hi", chatId: "c", avatar: "/b" });
  expect([first, second, bridge.onOpenChat].map(({ mock }) => mock.calls.length)).toEqual([0, 1, 1]);
  expect(FakeNotification.shown).toEqual([]);
});

// Permission is granted in the phone case, so the 0 there comes from the host alone. The macOS
// shell has a notify function, but it is passed over and the notification goes through the
// system's own class.
it.each([
  ["a phone", { phone: { name: "android", plugins: {} } }, "granted", 0],
  ["a browser that wasn't allowed to", {}, "denied", 0],
  ["the shell of macOS", { bridge: { platform: "darwin", notify: () => {} } }, "granted", 1],
])("counts the system's notifications on %s", async (_, host, permission, count) => {
  FakeNotification.permission = permission;
  const { showLocalNotification } = await load(host);
  showLocalNotification(message());
  expect(FakeNotification.shown).toHaveLength(count);
});

// Without user activation the question hangs on a click listener that runs once, so two calls and
// two clicks ask one time.
it("asks for permission once, and where a click is needed at the first one", async () => {
  FakeNotification.permission = "default";
  const { requestWebNotificationPermission } = await load();
  requestWebNotificationPermission();
  requestWebNotificationPermission();
  expect(FakeNotification.asked).toBe(0);
  page.dispatchEvent(new Event("click"));
  page.dispatchEvent(new Event("click"));
  expect(FakeNotification.asked).toBe(1);
  // A new copy of the module has not asked yet, and an active click lets it ask right away. The
  // counter goes on from 1 to 2.
  (await load({ userActivation: { isActive: true } })).requestWebNotificationPermission();
  expect(FakeNotification.asked).toBe(2);
});

it("removes a phone's notifications of chats that were read", async () => {
  const dismissed: string[][] = [];
  const ChatNotifications = {
    list: async () => ({ chatIds: ["read", "unread"] }),
    dismiss: async ({ chatIds }: { chatIds: string[] }) => dismissed.push(chatIds),
  };
  const { dismissReadChatNotifications, dismissChatNotifications } = await load({
    phone: { name: "ios", plugins: { ChatNotifications } },
  });
  // The function tells which chats are still unread, so "read" is the one to be dismissed.
  dismissReadChatNotifications((id) => id === "unread");
  await vi.waitFor(() => expect(dismissed).toEqual([["read"]]));
  dismissReadChatNotifications(() => true);
  dismissChatNotifications([]);
  // Gives pending promises a full turn, so that an unwanted dismiss call would have been recorded
  // by now. Neither a list with nothing read nor an empty list may reach the plugin.
  await new Promise((resolve) => setTimeout(resolve));
  expect(dismissed).toHaveLength(1);
});

/**
 * One entry per case: "bell" has a newer version than the phone's record, "old" is unchanged, the
 * third has a slug that would lead out of the sounds folder, and the file of "gone" answers 404.
 * The last two also have an empty url, which the Android test relies on.
 */
const sounds = [
  {
    id: "1",
    slug: "bell",
    name: "Bell",
    url: "/media/bell.mp3",
    caf_url: "/media/bell.caf",
    updated_at: "v2",
  },
  { id: "2", slug: "old", name: "Old", url: "/media/old.mp3", caf_url: "/media/old.caf", updated_at: "v1" },
  { id: "3", slug: "../../evil", name: "Evil", url: "", caf_url: "/media/evil.caf", updated_at: "v1" },
  { id: "4", slug: "gone", name: "Gone", url: "", caf_url: "/media/gone.caf", updated_at: "v1" },
];
const answerSounds = async (url: string) => {
  // Has to come before the general .caf answer, which would match this name as well.
  if (url.endsWith("gone.caf")) return new Response(null, { status: 404 });
  return url.endsWith(".caf") ? new Response("caf!") : Response.json(sounds);
};

it("copies to an iPhone the sounds that changed, under names that stay in their folder", async () => {
  // The phone's record of what it already holds, as slug and version: "old" matches the list,
  // "bell" is one version behind.
  const kept = new Map([["notification_sounds_synced", '{"old":"v1","bell":"v1"}']]);
  const written: object[] = [];
  const plugins = {
    Voip: { lazySounds: async () => Promise.reject(new Error("not implemented")) },
    Preferences: {
      get: async ({ key }: { key: string }) => ({ value: kept.get(key) ?? null }),
      set: async ({ key, value }: { key: string; value: string }) => void kept.set(key, value),
    },
    Filesystem: { writeFile: async (file: object) => void written.push(file) },
  };
  const { syncNotificationSounds } = await load({ phone: { name: "ios", plugins } });
  vi.stubGlobal("fetch", answerSounds);
  await syncNotificationSounds();
  expect(written).toEqual([
    { path: "Sounds/bell.caf", data: btoa("caf!"), directory: "LIBRARY", recursive: true },
  ]);
  // Just what was written moves on, from v1 to v2 for "bell". "gone" gets no entry, since nothing
  // was stored for it.
  expect(JSON.parse(kept.get("notification_sounds_synced")!)).toEqual({ old: "v1", bell: "v2" });
});

it("hands an Android phone the sounds that have a file, unless it loads them itself", async () => {
  const handed: Array<{ sounds: Array<{ slug: string; url: string }> }> = [];
  let isLazy = false;
  const Voip = {
    lazySounds: async () => ({ lazy: isLazy, freedKB: 2048 }),
    syncSounds: async (list: (typeof handed)[0]) => void handed.push(list),
  };
  const { syncNotificationSounds } = await load({ phone: { name: "android", plugins: { Voip } } });
  vi.stubGlobal("fetch", answerSounds);
  await syncNotificationSounds();
  // An array must match in length too, so this also proves that the two sounds with an empty url
  // were left out. The relative url has become an absolute one.
  expect(handed[0]?.sounds).toMatchObject([
    { slug: "bell", url: "https://cdn1.ovk.invalid/media/bell.mp3" },
    { slug: "old" },
  ]);
  // Once the app says it loads sounds itself, a further sync hands over nothing, and the count
  // stays at 1.
  isLazy = true;
  await syncNotificationSounds();
  expect(handed).toHaveLength(1);
});
