import { compressImage } from "@/platform/pictures";
import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import { describeClient } from "@/server/crash";
import { keepFile } from "@/stores/trays";

const LONGEST_SIDE = 1600;
const QUALITY = 0.85;

interface Report {
  description: string;
  screenshot: { file: File } | null;
}

const NOTHING: Report = { description: "", screenshot: null };
const WORDS_KEY = "velk:report";

/** What is being written; it stands until it was sent: over other screens, a change of language and the next start. */
export const report = createStore<Report>({ ...NOTHING, description: readStored(WORDS_KEY) ?? "" });
report.subscribe(() => writeStored(WORDS_KEY, report.get().description || null, "account"));
keepFile("report", report, "screenshot");

/** Sends it with the log that was shown, null for none; fails with the server's reason. */
export async function submitProfileBugReport(log: string | null, nativeBuild: string | null): Promise<void> {
  const written = report.get();
  const form = new FormData();
  form.append("description", written.description.trim());
  if (written.screenshot) {
    const screenshot = await compressImage(written.screenshot.file, LONGEST_SIDE, QUALITY);
    form.append("screenshot", screenshot, screenshot.name || "screenshot.jpg");
  }
  if (log !== null) form.append("log", log);
  form.append("meta", JSON.stringify({ ...describeClient(), native_build: nativeBuild }));
  await api.sendBugReport(form);
  report.set((now) => (now === written ? NOTHING : now));
}
