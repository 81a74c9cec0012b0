import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { connect } from "node:net";
import { dirname, resolve } from "node:path";

/** A run reads its folder and opens its ports within this time: one without a port after it has died. */
const START_MS = 10_000;
const ANSWER_MS = 2000;

interface Holder {
  pid: number;
  since: number;
  /** One of the service's ports; 0 until it listens. */
  port: number;
  /** Where people find what runs there. */
  address: string;
}

export class FolderInUse extends Error {
  constructor(
    folder: string,
    readonly address: string,
  ) {
    super(`${folder} is in use by the service at ${address}`);
  }
}

/** Sees to it that one run alone writes a folder: each keeps its records in memory and would undo the other's. */
export class Lock {
  readonly #path: string;
  #isHeld = true;
  #holder: Holder = { pid: process.pid, since: Date.now(), port: 0, address: "" };

  private constructor(path: string) {
    this.#path = path;
  }

  /** Fails with `FolderInUse`. The lock of a killed run is replaced. */
  static async take(folder: string): Promise<Lock> {
    // beside the folder, which may be emptied or deleted meanwhile
    const lock = new Lock(`${resolve(folder)}.lock`);
    mkdirSync(dirname(lock.#path), { recursive: true });
    for (;;) {
      try {
        writeFileSync(lock.#path, JSON.stringify(lock.#holder), { flag: "wx" });
        return lock;
      } catch (error) {
        const { code } = error as NodeJS.ErrnoException;
        if (code === "ENOSPC") return lock; // on a full disk everything else goes on as well
        if (code !== "EEXIST") throw error;
      }
      const other = readHolder(lock.#path);
      if (other && (await isRunning(other)))
        throw new FolderInUse(folder, other.address || "another address");
      rmSync(lock.#path, { force: true });
    }
  }

  /** Says where the run is found, for whoever starts a second one. */
  tell(where: Partial<Pick<Holder, "port" | "address">>): void {
    this.#holder = { ...this.#holder, ...where };
    try {
      writeFileSync(`${this.#path}.new`, JSON.stringify(this.#holder));
      renameSync(`${this.#path}.new`, this.#path);
    } catch {
      // a full disk: a second run names an older address
    }
  }

  release(): void {
    // once: later the folder may be another run's
    if (this.#isHeld) rmSync(this.#path, { force: true });
    this.#isHeld = false;
  }
}

function readHolder(path: string): Holder | null {
  try {
    return JSON.parse(readFileSync(path, "utf8")) as Holder;
  } catch {
    return null;
  }
}

/** The number of a process that was killed may belong to another by now: then nobody listens at its port. */
async function isRunning({ pid, since, port }: Holder): Promise<boolean> {
  try {
    process.kill(pid, 0);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ESRCH") return false;
  }
  return port === 0 ? Date.now() - since < START_MS : isListening(port);
}

function isListening(port: number): Promise<boolean> {
  return new Promise((tell) => {
    const socket = connect({ port, host: "127.0.0.1", timeout: ANSWER_MS });
    const end = (isThere: boolean) => {
      socket.destroy();
      tell(isThere);
    };
    socket.on("connect", () => end(true));
    socket.on("timeout", () => end(true)); // held in a debugger
    socket.on("error", () => end(false));
  });
}
