import type { Courier } from "./sending";
import type { Conversation, Outgoing, Row } from "./types";

/** One message that the server may not have yet, as this page shows it. */
export interface Job {
  conversation: Conversation;
  key: string;
  message: Outgoing;
  courier: Courier;
  /** The server's id of the message that this one answers; a promise while that is still on its way itself. */
  replyToId: string | null | Promise<string | null>;
  /** Lets the conversation leave the memory. */
  release: () => void;
}

/** By the key of its row. */
export const jobs = new Map<string, Job>();

export const rowOf = ({ conversation, key }: Pick<Job, "conversation" | "key">): Row | undefined =>
  conversation.list.get()?.byKey.get(key);

export function isUnderWay(job: Job): boolean {
  const delivery = rowOf(job)?.delivery;
  return delivery !== undefined && delivery.state !== "failed";
}
