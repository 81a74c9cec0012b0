/**
 * Runs in each window before its page, and speaks through a function that the browser has put there. The browser puts
 * it into frames as well: whoever calls it there is refused by the shell, which knows the caller's frame.
 */
import { createBridge, type PageLink } from "../bridge/bridge";
import type { ShellLink } from "../host";
import { LEAVING, type PageMessage, type ShellMessage } from "./messages";

/** Written in front of this script, apart for each window. */
declare const ovkWindow: { hasBridge: boolean; platform: string };

interface Global {
  ovkSay?(message: string): void;
  /** The shell calls it with what it has to say. */
  ovkHear?(message: ShellMessage): void;
  desktopBridge?: unknown;
  shellLink?: ShellLink;
}

function link(global: Global): PageLink {
  const send = global.ovkSay!;
  const listeners = new Map<string, Set<(...values: unknown[]) => void>>();
  const questions = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  let count = 0;

  global.ovkHear = (message) => {
    if ("channel" in message) {
      for (const act of [...(listeners.get(message.channel) ?? [])]) act(...message.values);
      return;
    }
    const question = questions.get(message.question);
    questions.delete(message.question);
    if (message.error !== undefined) question?.reject(new Error(message.error));
    else question?.resolve(message.value);
  };
  const say = (message: PageMessage) => send(JSON.stringify(message));

  return {
    say: (channel, ...values) => say({ channel, values }),
    ask: (channel, ...values) =>
      new Promise((resolve, reject) => {
        const question = ++count;
        questions.set(question, { resolve, reject });
        say({ channel, values, question });
      }),
    hear(channel, act) {
      const acts = listeners.get(channel) ?? new Set();
      listeners.set(channel, acts);
      acts.add(act);
      return () => void acts.delete(act);
    },
  };
}

/** The browser then asks before it closes the window, and the shell answers in the user's place. */
function askBeforeClosing({ say }: PageLink): void {
  window.addEventListener("beforeunload", (event) => event.preventDefault());
  window.navigation?.addEventListener("navigate", ({ destination }) => {
    if (!destination.sameDocument) say(LEAVING);
  });
  // reload keys: no other event tells the page in time that it is about to go
  window.addEventListener("keydown", ({ code, ctrlKey, metaKey }) => {
    if (code === "F5" || (code === "KeyR" && (ctrlKey || metaKey))) say(LEAVING);
  });
}

if (window === window.top) {
  const global = window as unknown as Global;
  const page = link(global);
  if (ovkWindow.hasBridge) global.desktopBridge = createBridge(page, ovkWindow.platform);
  else global.shellLink = { say: page.say, hear: (channel, act) => void page.hear(channel, act) };
  // not in the empty page that each window begins with
  if (ovkWindow.hasBridge && location.protocol === "http:") askBeforeClosing(page);
}
