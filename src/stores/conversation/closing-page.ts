import { listen } from "@/platform/cleanup";
import { type Job, jobs, rowOf } from "./jobs";
import { wordsOf } from "./returning";
import { keepUnsent, takeUnsent, type UnsentText } from "./unsent";

let isWatching = false;

/** The words that nobody has answered yet; those of a secret chat may lie nowhere. */
function unsentOf(job: Job): UnsentText[] {
  const { conversation, key, message } = job;
  const { chatId, kind } = conversation;
  const row = rowOf(job);
  // an album's words stand under its first file
  const words = row?.delivery && row.content ? wordsOf(message) : null;
  if (!words || kind.get() === null || kind.get() === "secret") return [];
  return [{ chatId, clientId: key, message: words }];
}

/** From now on a page that goes leaves its unanswered texts to the next one. */
export function keepTextsOfClosingPage(): void {
  if (isWatching || typeof window === "undefined") return;
  isWatching = true;
  listen(window, "pagehide", () => keepUnsent([...jobs.values()].flatMap(unsentOf)));
  // it comes back as it was, and goes on sending
  listen(window, "pageshow", () => void takeUnsent(({ clientId }) => jobs.has(clientId)));
}
