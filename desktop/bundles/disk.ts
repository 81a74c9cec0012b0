import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type BuiltinBundle, freshState, type OtaBundleRef, type OtaState } from "./state";

const STATE_FILE = "state.json";

/** Whatever the file holds; nothing when it can't be read. */
function readJson(file: string): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(readFileSync(file, "utf8"));
    return typeof value === "object" && value !== null ? (value as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

function readBundle(value: unknown): OtaBundleRef | null {
  const bundle = value as Partial<OtaBundleRef> | null | undefined;
  const isWhole =
    typeof bundle?.version === "string" && typeof bundle.build === "number" && typeof bundle.dir === "string";
  return isWhole ? (bundle as OtaBundleRef) : null;
}

/** What the installer's client says of itself; `version` is for one that says nothing. */
export function readBuiltin(dir: string, version: string): BuiltinBundle {
  const facts = readJson(join(dir, "build.json"));
  return { version: String(facts.version ?? version), build: Number(facts.build) || 0, dir };
}

/** The folder of downloaded clients: one folder each, and a file that says which of them counts. */
export class BundleFolder {
  /** Being filled right now: not to be swept away. */
  filling: string | null = null;

  constructor(readonly path: string) {}

  readState(): OtaState {
    const { builtin, current, previous, pending, trial, failed } = readJson(join(this.path, STATE_FILE));
    return {
      // NaN equals no build: a state without a number counts as left by another installer
      ...freshState(typeof builtin === "number" ? builtin : Number.NaN),
      current: readBundle(current),
      previous: readBundle(previous),
      pending: readBundle(pending),
      trial: trial === true,
      failed: Array.isArray(failed) ? failed.filter((version) => typeof version === "string") : [],
    };
  }

  /** Written beside and renamed: half a file would forget which clients have failed. */
  saveState(state: OtaState): void {
    const file = join(this.path, STATE_FILE);
    mkdirSync(this.path, { recursive: true });
    writeFileSync(`${file}.new`, JSON.stringify(state, null, 1));
    renameSync(`${file}.new`, file);
  }

  /** Removes all that the state doesn't name. What can't be removed now goes another time. */
  prune({ current, previous, pending }: OtaState): void {
    const kept = [join(this.path, STATE_FILE), this.filling, current?.dir, previous?.dir, pending?.dir];
    for (const name of listNames(this.path)) {
      const path = join(this.path, name);
      if (!kept.includes(path)) remove(path);
    }
  }
}

function listNames(path: string): string[] {
  try {
    return readdirSync(path);
  } catch {
    return [];
  }
}

export function remove(path: string): void {
  try {
    rmSync(path, { recursive: true, force: true });
  } catch {
    // another program looks into it
  }
}
