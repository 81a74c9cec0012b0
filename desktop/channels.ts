import type { Sender, ShellHost, WindowKind } from "./host";
import type { Shell } from "./shell";

/** Strangers' pages run in frames of the client, and each window's page has only its own channels. */
function isFrom(kind: WindowKind, { window, isTopFrame }: Sender): boolean {
  return isTopFrame && window.kind === kind && !window.isGone();
}

export function openChannels(host: ShellHost, logLine: Shell["logLine"]): Pick<Shell, "hear" | "answer"> {
  return {
    hear(channel, from, act) {
      host.onMessage(channel, (sender, ...values) => {
        if (isFrom(from, sender)) act(sender.window, ...values);
        else logLine("refused", channel, sender.window.kind, sender.url);
      });
    },
    answer(channel, from, act) {
      host.onQuestion(channel, async (sender, ...values) => {
        if (isFrom(from, sender)) return act(sender.window, ...values);
        logLine("refused", channel, sender.window.kind, sender.url);
        throw new Error(`"${channel}" answers the ${from} page only`);
      });
    },
  };
}
