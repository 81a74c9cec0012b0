import type { RowMarks } from "@/components/conversation/state";

/** How the marks show on a row's element. */
export function lookOf(marks: RowMarks, key: string): string {
  const names = [
    marks.foundId === key && "msg-found",
    marks.deletingIds.has(key) && "msg-eaten",
    marks.collapsingIds.has(key) && "msg-collapsing",
  ];
  return names.filter(Boolean).join(" ");
}
