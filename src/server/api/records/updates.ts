/** What each server says of the newest app, at `/apk/version.json`. */
export interface AppVersionFile {
  /** Dotted, such as "1.10.2". */
  version: string;
  /** Tells builds of one version apart. */
  build?: number;
  /** A short word on what is new. */
  notes?: string;
  /** Where to download it. */
  files?: Partial<Record<"win" | "mac" | "linux" | "linux_deb" | "android" | "ios", string>>;
}
