import { after } from "@/platform/cleanup";
import { api } from "@/server/api";
import type { Post } from "@/server/api/records";

/** The pictures go first: a browser has few connections to one host. */
const COUNT_AFTER_MS = 1500;
const AT_ONCE = 3;

const counted = new Map<string, Set<string>>();
const waiting: string[] = [];
let isCounting = false;

async function count(): Promise<void> {
  while (waiting.length > 0) await Promise.all(waiting.splice(0, AT_ONCE).map((id) => api.markPostView(id)));
  isCounting = false;
}

/** Each post once an opening of its feed. */
export function countPostViews(feedId: string, posts: readonly Post[]): void {
  const known = counted.get(feedId) ?? new Set<string>();
  counted.set(feedId, known);
  for (const { id } of posts) {
    if (known.has(id)) continue;
    known.add(id);
    waiting.push(id);
  }
  if (isCounting || waiting.length === 0) return;
  isCounting = true;
  after(COUNT_AFTER_MS, () => void count());
}

export const forgetViews = (feedId: string): void => void counted.delete(feedId);
