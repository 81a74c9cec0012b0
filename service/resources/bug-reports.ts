/*
 * Takes a bug report as a form, keeps it in a collection of its own and answers with its id. A
 * picture goes to the files first, and the report holds only its path. Reports are removed along
 * with their author's account.
 */
import { randomUUID } from "node:crypto";
import { type Api, callerOf, refuse, type Service } from "../context";
import { formOf } from "./uploads";

export interface BugReport {
  id: string;
  user: string;
  created_at: string;
  description: string;
  log: string;
  meta: Record<string, unknown>;
  /** Media path of the picture that came with it. */
  screenshot: string | null;
}

export function bugReports(api: Api, service: Service): void {
  const reports = service.store.collection<BugReport>("bug-reports");
  service.on("accountDeleted", (userId) => reports.removeWhere(({ user }) => user === userId));

  api.post("/bugreports/", async (c) => {
    const { userId } = callerOf(c);
    const form = await formOf(c, service);
    // A missing field, or a file in its place, reads as empty text.
    const text = (name: string) => {
      const value = form.get(name);
      return typeof value === "string" ? value : "";
    };
    const picture = form.get("screenshot");
    // An empty file counts as no picture.
    const screenshot =
      picture instanceof File && picture.size > 0
        ? await service.files.saveBlob({ owner: userId, name: picture.name, open: false }, picture)
        : null;
    const { id } = reports.put({
      id: randomUUID(),
      user: userId,
      created_at: service.now(),
      description: text("description"),
      log: text("log"),
      meta: recordOf(text("meta")),
      screenshot: screenshot && `s3://${screenshot.id}`,
    });
    return c.json({ id }, 201);
  });
}

/**
 * Empty text gives {}. Broken JSON and plain values such as 5 end in the refusal, as does null,
 * which needs its own test because its typeof is "object".
 */
function recordOf(json: string): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(json || "{}");
    if (value !== null && typeof value === "object") return value as Record<string, unknown>;
  } catch {
    // refused below
  }
  return refuse(400, "Описание устройства не читается");
}
