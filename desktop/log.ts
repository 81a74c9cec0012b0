import {
  appendFileSync,
  closeSync,
  fstatSync,
  mkdirSync,
  openSync,
  readSync,
  renameSync,
  writeFileSync,
} from "node:fs";
import { dirname, join } from "node:path";
import type { ShellFolders } from "./host";

/** The log only grows while the program runs; whatever is older goes when it starts. */
const MAX_BYTES = 4 * 1024 * 1024;
const KEPT_BYTES = 1024 * 1024;

interface ShellLog {
  file: string;
  logLine(...parts: unknown[]): void;
}

function describePart(part: unknown): string {
  if (part === undefined) return "";
  if (typeof part === "string") return part;
  if (part instanceof Error) return part.stack || part.message;
  try {
    return JSON.stringify(part) ?? "";
  } catch {
    return String(part);
  }
}

/** The last bytes of a file, without the line that they begin in; the whole file when it is shorter. */
export function readEnd(file: string, bytes: number): string {
  const handle = openSync(file, "r");
  try {
    const { size } = fstatSync(handle);
    const end = Buffer.alloc(Math.min(size, bytes));
    readSync(handle, end, 0, end.length, size - end.length);
    const text = end.toString("utf8");
    return size > bytes ? text.slice(text.indexOf("\n") + 1) : text;
  } finally {
    closeSync(handle);
  }
}

function shorten(file: string): void {
  try {
    const handle = openSync(file, "r");
    const { size } = fstatSync(handle);
    closeSync(handle);
    if (size <= MAX_BYTES) return;
    writeFileSync(`${file}.new`, readEnd(file, KEPT_BYTES));
    renameSync(`${file}.new`, file);
  } catch {
    // there is none yet, or it stays long
  }
}

function chooseFile(folders: ShellFolders): string {
  for (const folder of [folders.logs, folders.userData]) {
    if (!folder) continue;
    try {
      mkdirSync(folder, { recursive: true });
      return join(folder, "main.log");
    } catch {
      // the next one
    }
  }
  return join(folders.temp, "velk-main.log");
}

export function openLog(folders: ShellFolders): ShellLog {
  const file = chooseFile(folders);
  shorten(file);
  return {
    file,
    logLine(...parts) {
      const line = `${[new Date().toISOString(), ...parts.map(describePart)].join(" ")}\n`;
      try {
        mkdirSync(dirname(file), { recursive: true });
        appendFileSync(file, line);
      } catch {
        // a log that can't be written must not stop what it tells of
      }
    },
  };
}
