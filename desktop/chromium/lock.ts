import { createHash } from "node:crypto";
import { rmSync } from "node:fs";
import { connect, createServer } from "node:net";
import { tmpdir, userInfo } from "node:os";
import { join } from "node:path";

/** Short, whatever the folder's name: systems allow such an address some 100 letters. */
function addressOf(folder: string): string {
  const name = `ovk-${createHash("sha256").update(`${userInfo().username}:${folder}`).digest("hex").slice(0, 16)}`;
  return process.platform === "win32" ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`);
}

/** Knocks at the shell that holds the folder, if there is one. */
function knock(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address, () => socket.end(() => resolve(true)));
    socket.on("error", () => resolve(false));
  });
}

/** The system gives the lock back when its holder ends, however it ends. */
export async function holdLock(folder: string, onSecondStart: () => void): Promise<boolean> {
  const address = addressOf(folder);
  if (await knock(address)) return false;
  if (process.platform !== "win32") rmSync(address, { force: true }); // left by a killed one
  return new Promise((resolve) => {
    const server = createServer((socket) => {
      socket.on("error", () => {}).resume();
      onSecondStart();
    });
    server.on("error", () => resolve(false));
    server.listen(address, () => resolve(true));
    server.unref();
  });
}
