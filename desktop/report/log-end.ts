import { open } from "node:fs/promises";

const LINES = 300;
/** A log of months is never read whole. */
const MAX_BYTES = 256 * 1024;

/** The last lines of the file; "" when it can't be read. */
export async function readLogEnd(path: string): Promise<string> {
  try {
    const file = await open(path);
    try {
      const { size } = await file.stat();
      const start = Math.max(0, size - MAX_BYTES);
      const { buffer, bytesRead } = await file.read(Buffer.alloc(size - start), 0, size - start, start);
      const lines = buffer.toString("utf8", 0, bytesRead).split("\n");
      // the first one was cut, perhaps inside a letter
      if (start > 0) lines.shift();
      return lines.slice(-LINES).join("\n");
    } finally {
      await file.close();
    }
  } catch {
    return "";
  }
}
