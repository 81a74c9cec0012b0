import type { ProfileRecord } from "@/server/api/records";

/** The status: what somebody says of themselves first. */
export const firstLine = (profile: Pick<ProfileRecord, "bio"> | null): string =>
  profile?.bio?.trim().split("\n")[0] ?? "";
