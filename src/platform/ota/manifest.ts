/** Names the newest bundle of the client; phones and the desktop shell read the same file. */
export interface OtaManifest {
  /** The bundle's label: its version, a hyphen and its build. Compared as it is, never ordered. */
  version: string;
  build: number;
  /** The archive's address. */
  url: string;
  /** Of the archive's bytes, in lower-case hex. */
  sha256: string;
  /** The oldest builds of the apps that it runs in. */
  min_native?: Partial<Record<"desktop" | "ios" | "android", number>>;
}

/** Where an address really leads: one with ".." in it may begin like the folder and lie elsewhere. */
function isWithin(address: string, folder: string): boolean {
  try {
    return new URL(address).href.startsWith(new URL(folder).href);
  } catch {
    return false;
  }
}

const isMinimum = (value: unknown): boolean =>
  value === undefined ||
  (typeof value === "object" && value !== null && Object.values(value).every(Number.isFinite));

/** What a server gave as a manifest; null when it is none, or when its archive lies outside the folder. */
export function readOtaManifest(file: unknown, folder: string): OtaManifest | null {
  if (typeof file !== "object" || file === null) return null;
  const { version, build, url, sha256, min_native } = file as Record<keyof OtaManifest, unknown>;
  const isValid =
    typeof version === "string" &&
    version !== "" &&
    Number.isFinite(build) &&
    typeof sha256 === "string" &&
    /^[0-9a-f]{64}$/.test(sha256) &&
    typeof url === "string" &&
    isWithin(url, folder) &&
    isMinimum(min_native);
  return isValid ? (file as OtaManifest) : null;
}
