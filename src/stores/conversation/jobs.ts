import type { UploadResult } from "@/server/api/records";
import type { Courier } from "./sending";
import type { Conversation, Outgoing, Row } from "./types";

/** One message that the server may not have yet. */
export interface Job {
  conversation: Conversation;
  key: string;
  message: Outgoing;
  courier: Courier;
  /** Asked for when it was sent: later the answered row may be out of sight. */
  replyToId: Promise<string | null>;
  /** On the server already, though the message isn't. */
  file?: UploadResult;
  /** Rises with each try: an older one has nothing more to say. */
  tries: number;
  /** Lets go of the conversation. */
  release: () => void;
}

/** By the key of its row. */
export const jobs = new Map<string, Job>();

export function forget(key: string): void {
  jobs.get(key)?.release();
  jobs.delete(key);
}

export const rowOf = ({ conversation, key }: Pick<Job, "conversation" | "key">): Row | undefined =>
  conversation.list.get()?.byKey[key];

export function isUnderWay(job: Job): boolean {
  const delivery = rowOf(job)?.delivery;
  return delivery !== undefined && delivery.state !== "failed";
}
