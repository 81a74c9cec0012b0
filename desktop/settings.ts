import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { messageOf } from "@/platform/errors";
import { isShellLang } from "./language";
import type { Shell, ShellSettings } from "./shell";

type Stored = Record<string, unknown>;

function readStored(file: string): Stored {
  try {
    const stored: unknown = JSON.parse(readFileSync(file, "utf8"));
    return stored && typeof stored === "object" && !Array.isArray(stored) ? (stored as Stored) : {};
  } catch {
    return {};
  }
}

function readPlace(value: unknown): ShellSettings["playerWidgetPos"] {
  const { x, y } = (value ?? {}) as Partial<Record<"x" | "y", unknown>>;
  return Number.isFinite(x) && Number.isFinite(y) ? { x: x as number, y: y as number } : undefined;
}

/** The file is read anew each time and nobody else writes it, so there is no copy that could grow old. */
export function openSettings(
  folder: string,
  logLine: Shell["logLine"],
): Pick<Shell, "readSettings" | "writeSettings"> {
  const file = join(folder, "settings.json");
  return {
    readSettings() {
      const { minimizeToTray, lang, playerWidget, playerWidgetPos } = readStored(file);
      return {
        minimizeToTray: minimizeToTray !== false,
        lang: isShellLang(lang) ? lang : undefined,
        playerWidget: playerWidget === true,
        playerWidgetPos: readPlace(playerWidgetPos),
      };
    },
    writeSettings(patch) {
      try {
        mkdirSync(folder, { recursive: true });
        // written beside it and put in its place: what fails on the way leaves the old file whole
        writeFileSync(`${file}.new`, JSON.stringify({ ...readStored(file), ...patch }));
        renameSync(`${file}.new`, file);
      } catch (error) {
        logLine("settings write failed", messageOf(error));
      }
    },
  };
}
