/*
 * Tests the toasts in a test shell with faked time, from the notify request to the windows on the
 * screen. startToasts sets up the shell and plays the part of the toast's page by reporting it as
 * painted. The tests then read titles and places from the open windows, move the clock, and send
 * toast-open or toast-close as a click would. The last two tests need no shell and read the HTML
 * of toastPage directly.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { startTestShell, TestHost } from "../test-host";
import { setUpToasts } from ".";
import { toastPage } from "./page";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function startToasts(host = new TestHost()) {
  const started = startTestShell(host);
  setUpToasts(started.shell);
  const open = () => host.windows.filter((window) => window.kind === "toast" && !window.isGone());
  return {
    ...started,
    notify: async (payload?: object) => {
      const answer = await started.window.ask("notify", payload);
      // No real page draws here, so the event is sent by hand. On macOS the answer is false and
      // there is no toast to send it from.
      if (answer) host.window("toast").emit("painted");
      return answer;
    },
    /** Title and place of each toast, the oldest first. */
    shown: () =>
      open().map((toast) => {
        const title = />([^<]*)<\/div><div id="body"/.exec(toast.html)?.[1];
        return `${title} ${toast.area().x},${toast.area().y}`;
      }),
  };
}

describe("toasts", () => {
  it("stack three from the lower right corner, the newest on top, and go after six seconds", async () => {
    const { notify, shown } = startToasts();
    for (const title of ["1", "2", "3", "4"]) {
      await notify({ title, chatId: title });
      await vi.advanceTimersByTimeAsync(1000);
    }
    // Places lie 92 pixels apart, and the fourth toast has pushed out the first.
    expect(shown()).toEqual(["2 1568,948", "3 1568,856", "4 1568,764"]);
    await notify({ title: "2 again", chatId: "2" });
    // A second toast of the same chat replaces the older one and counts as the newest, so the
    // others move down.
    expect(shown()).toEqual(["3 1568,948", "4 1568,856", "2 again 1568,764"]);
    // The clock goes from 4 s to 8.5 s: "3" came at 2 s and is over at 8, while "4" lasts until 9
    // and "2 again" until 10.
    await vi.advanceTimersByTimeAsync(4500);
    expect(shown()).toEqual(["4 1568,948", "2 again 1568,856"]);
    await vi.advanceTimersByTimeAsync(6000);
    expect(shown()).toEqual([]);
  });

  it("show without taking the focus; a click brings the chat forward, the cross does nothing else", async () => {
    const { notify, shown, host, window } = startToasts();
    window.hide();
    await notify({ title: "Аня", chatId: "chat-1" });
    expect(host.window("toast").isVisible()).toBe(true);
    expect(host.window("toast").hasFocus).toBe(false);
    host.window("toast").say("toast-open");
    expect(window.heardOn("open-chat")).toEqual([["chat-1"]]);
    expect(window.isVisible() && window.hasFocus).toBe(true);

    window.hide();
    await notify({ title: "Боря", chatId: "chat-2" });
    host.window("toast").say("toast-close");
    // Without a chatId a click still shows the window but names no chat, so the count of open-chat
    // stays at one.
    await notify({});
    host.window("toast").say("toast-open");
    expect(window.heardOn("open-chat")).toHaveLength(1);
    expect(window.isVisible()).toBe(true);
    expect(shown()).toEqual([]);
  });

  it("leave macOS to its own notifications", async () => {
    const host = new TestHost();
    host.platform = "darwin";
    const { notify, shown } = startToasts(host);
    expect(await notify({ title: "Аня" })).toBe(false);
    expect(shown()).toEqual([]);
  });

  it.each([
    ["Аня", "А"],
    ["  ёж", "Ё"],
    ["", "?"],
    ["\ud83d", "?"],
    ["'", "'"],
    ["\\", "\\"],
    ["<b>", "&lt;"],
    ["👨‍👩‍👧 Семья", "👨‍👩‍👧"],
  ])("put for the name %j the initial %j", (title, initial) => {
    const html = toastPage({ title, body: "", avatar: "" }, "ru");
    expect(/data-picture="">([^<]*)</.exec(html)?.[1]).toBe(initial);
  });

  it("take nothing in a message for markup, and drop half an emoji", () => {
    const hostile = {
      title: "<img src=x onerror=alert(1)>",
      body: "cut \ud83d",
      avatar: '"><script>1</script>',
    };
    const html = toastPage(hostile, "ko");
    expect(html.match(/<(img|script)/g)).toEqual(["<script"]);
    expect(html).toContain('data-picture="&quot;&gt;&lt;script&gt;1&lt;/script&gt;"');
    expect(html).toContain(">cut </div>");
    expect(html).toContain('<html lang="ko">');
  });
});
