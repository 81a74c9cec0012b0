import type { ChatKind, ChatParticipant } from "@/server/api/records";

/** What decides whether the user can write here. */
export interface Situation {
  /** null until it is known. */
  kind: ChatKind | null;
  peer: ChatParticipant | null;
  isBlocked: boolean;
  isRequested: boolean;
  /** The secret chat's key can be used on this device. */
  hasKey: boolean;
}

export type Line = "nothing" | "blocked" | "readonly" | "request" | "secret" | "composer";

const LINES: ReadonlyArray<[Line, (situation: Situation) => boolean]> = [
  ["blocked", ({ isBlocked }) => isBlocked],
  ["readonly", ({ peer }) => peer?.readonly_bot === true],
  ["request", ({ isRequested }) => isRequested],
  // a chat of unknown kind may be secret: its words would go out unencrypted
  ["nothing", ({ kind }) => kind === null],
  ["secret", ({ kind, hasKey }) => kind === "secret" && !hasKey],
];

/** What stands below the feed: the first that fits, else the composer. */
export const lineFor = (situation: Situation): Line =>
  LINES.find(([, fits]) => fits(situation))?.[0] ?? "composer";
