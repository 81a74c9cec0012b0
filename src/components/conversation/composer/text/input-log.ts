/*
 * Counts input events by their inputType and compositions by their start, and writes the totals as
 * one log line when the field loses focus or the logging is undone; each line starts again from
 * zero.
 */
import { Cleanup, listen } from "@/platform/cleanup";
import { appLog } from "@/platform/log";

/** Logs how text was entered, never the text: that shows which keyboards type in unusual ways. */
export function logInput(field: HTMLTextAreaElement): () => void {
  const counts = new Map<string, number>();
  let compositions = 0;
  const write = () => {
    if (counts.size === 0 && compositions === 0) return;
    const kinds = [...counts].map(([kind, count]) => `${kind}=${count}`);
    appLog.info(`compose input ${[...kinds, `compositions=${compositions}`].join(" ")}`);
    counts.clear();
    compositions = 0;
  };
  const cleanup = new Cleanup();
  // Without this, counts since the last blur would be lost when the logging is undone.
  cleanup.add(write);
  cleanup.add(listen(field, "blur", write));
  cleanup.add(
    listen(field, "compositionstart", () => {
      compositions += 1;
    }),
  );
  cleanup.add(
    listen(field, "input", (event: InputEvent) => {
      const kind = event.inputType || "other";
      counts.set(kind, (counts.get(kind) ?? 0) + 1);
    }),
  );
  return () => cleanup.run();
}
