import { describeLogValue, redactLogText } from "./describe";

type AppLogLevel = "info" | "warn" | "error";

interface AppLogEntry {
  /** Time of writing, ms since the epoch. */
  t: number;
  l: AppLogLevel;
  m: string;
}

const MAX_ENTRIES = 1500;
const MAX_MESSAGE_LENGTH = 600;

const appLogStart = Date.now();
const entries: AppLogEntry[] = [];
let written = 0;

function write(level: AppLogLevel, message: unknown): void {
  written += 1;
  // masked before it is cut: a password cut in half has no closing quote to be found by
  const text = redactLogText(describeLogValue(message)).slice(0, MAX_MESSAGE_LENGTH);
  entries.push({ t: Date.now(), l: level, m: text });
  if (entries.length > MAX_ENTRIES) entries.splice(0, entries.length - MAX_ENTRIES);
  try {
    // debug output only: warnings and errors of the console come back into this log
    // two values, since browsers keep what was written there: a text of its own would be held beside the entry
    console.debug(`[applog:${level}]`, text);
  } catch {
    // a broken console must not stop the code that logs
  }
}

/** What the client did, kept in memory for bug reports and crash records, with secrets masked. */
export const appLog = {
  info: (message: unknown): void => write("info", message),
  warn: (message: unknown): void => write("warn", message),
  error: (message: unknown): void => write("error", message),
};

/** Entries written since the start, dropped ones included. */
export function appLogCount(): number {
  return written;
}

function formatEntry({ t, l, m }: AppLogEntry): string {
  const sinceStartMs = Math.max(0, t - appLogStart);
  const seconds = Math.floor(sinceStartMs / 1000);
  const pad = (value: number, width: number) => String(value).padStart(width, "0");
  const offset = `${pad(Math.floor(seconds / 60), 3)}:${pad(seconds % 60, 2)}.${pad(sinceStartMs % 1000, 3)}`;
  return `+${offset} ${l.toUpperCase().padEnd(5)} ${m}`;
}

/** The log as text, a line an entry; with a count only its newest entries. */
export function formatAppLog(count?: number): string {
  return (count ? entries.slice(-count) : entries).map(formatEntry).join("\n");
}
