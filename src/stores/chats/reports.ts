import type { LastMessageSummary } from "@/server/api/records";

/** The newest message of each chat as its window reported it, and the newest refresh that had begun by then. */
const reports = new Map<string, { summary: LastMessageSummary; refresh: number }>();

export const rememberReport = (chatId: string, summary: LastMessageSummary, refresh: number): void =>
  void reports.set(chatId, { summary, refresh });

export const latestSummaries = (): ReadonlyMap<string, LastMessageSummary> =>
  new Map([...reports].map(([chatId, { summary }]) => [chatId, summary]));

/** Time of the newest message that a chat's window has reported. */
export const latestReportOf = (chatId: string): string | undefined => reports.get(chatId)?.summary.created_at;

/**
 * Drops what windows reported before this refresh began: after an edit or a deletion in a closed chat only the server
 * is right. The open window goes on reporting.
 */
export function dropOldReports(refresh: number, openId: string | undefined): void {
  for (const [chatId, report] of reports) {
    if (report.refresh < refresh && chatId !== openId) reports.delete(chatId);
  }
}
