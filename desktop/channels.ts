/*
 * Puts a check of the sender between the host's messages and the shell's handlers: an act runs
 * only for the top frame of a living window of the kind it was registered for. Everything else is
 * logged as refused.
 */
import type { Sender, ShellHost, WindowKind } from "./host";
import type { Shell } from "./shell";

/** Strangers' pages run in frames of the client, and each window's page has only its own channels. */
function isFrom(kind: WindowKind, { window, isTopFrame }: Sender): boolean {
  return isTopFrame && window.kind === kind && !window.isGone();
}

export function openChannels(host: ShellHost, logLine: Shell["logLine"]): Pick<Shell, "hear" | "answer"> {
  type Listener = { from: WindowKind; act: Parameters<Shell["hear"]>[2] };
  const heard = new Map<string, Listener[]>();
  const refuse = (channel: string, { window, isTopFrame }: Sender) =>
    logLine("refused", channel, isTopFrame ? window.kind : `a frame of ${window.kind}`);

  return {
    hear(channel, from, act) {
      const others = heard.get(channel);
      if (others) {
        others.push({ from, act });
        return;
      }
      // The host is subscribed once per channel, and later calls of `hear` push into this same
      // array. The Chromium host keeps one act per channel, so a second `onMessage` would replace
      // the first.
      const listeners = [{ from, act }];
      heard.set(channel, listeners);
      host.onMessage(channel, (sender, ...values) => {
        const wanted = listeners.filter((listener) => isFrom(listener.from, sender));
        for (const listener of wanted) listener.act(sender.window, ...values);
        if (wanted.length === 0) refuse(channel, sender);
      });
    },
    answer(channel, from, act) {
      host.onQuestion(channel, async (sender, ...values) => {
        if (isFrom(from, sender)) return act(sender.window, ...values);
        // A refused question also throws, so that the asker gets an error.
        refuse(channel, sender);
        throw new Error(`"${channel}" answers the ${from} page only`);
      });
    },
  };
}
