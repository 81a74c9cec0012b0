import { parseFile } from "music-metadata";
import type { Service } from "./context";

/** How long a stored sound lasts, in seconds; nothing for what can't be read. A station's clock runs on it. */
export async function secondsOf(service: Service, address: string): Promise<number | undefined> {
  const path = service.files.pathOf(address);
  if (!path) return undefined;
  try {
    // files without a header that says it are read to their end
    const { format } = await parseFile(path, { duration: true, skipCovers: true });
    return format.duration && Number.isFinite(format.duration) ? format.duration : undefined;
  } catch {
    return undefined;
  }
}
