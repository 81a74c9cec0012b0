import { newUuid } from "@/platform/ids";
import type { ReplyRef } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import { keepTextsOfClosingPage } from "./closing-page";
import { conversationOf } from "./conversations";
import { deliver, returnText } from "./delivering";
import { forget, isUnderWay, type Job, jobs, rowOf } from "./jobs";
import { lastMessageText } from "./previews";
import { returnedIdOf } from "./returning";
import { sealedCourierFor } from "./secret/couriers";
import { type Courier, courierFor } from "./sending";
import { localUrlOf } from "./sending/local-url";
import type { Conversation, Delivery, Outbox, Outgoing, Row } from "./types";
import { takeUnsent, type UnsentText } from "./unsent";
import { uploadAborts } from "./upload-aborts";

function replyRefOf(conversation: Conversation, { replyTo }: Outgoing): ReplyRef | null {
  const target = replyTo && conversation.rowOf(replyTo.key);
  if (!target) return null;
  const sender_username = target.sender?.username ?? "";
  return {
    id: target.id,
    sender_username,
    preview: lastMessageText({ ...target, ...target.opened?.fields }),
    ...(replyTo.quote && { quote: replyTo.quote }),
  };
}

const targetIdOf = (conversation: Conversation, { replyTo }: Outgoing): Promise<string | null> =>
  replyTo ? conversation.serverId(replyTo.key) : Promise.resolve(null);

/** Shows a message as it will look, one copy for each that the server will make of it. */
function prepare(conversation: Conversation, message: Outgoing, courier: Courier, clientId: string): Job[] {
  const profile = ownProfile.get();
  const now = Date.now();
  const copies = courier.draw(message.content, conversation.chatId).map((fields, at): Row => {
    const key = at === 0 ? clientId : newUuid();
    return {
      // never sent: it only keeps the record whole
      id: `pending-${now}-${at}-${Math.random().toString(36).slice(2, 7).padEnd(5, "0")}`,
      _key: key,
      client_id: key,
      sender_id: profile?.id,
      ...(profile && { sender: { id: profile.id, username: profile.username } }),
      created_at: new Date(now + at).toISOString(),
      reply_to: at === 0 ? replyRefOf(conversation, message) : null,
      ...(message.silent && { silent: true }),
      ...(message.effect && { effect: message.effect }),
      delivery: { state: "sending" },
      ...fields,
    };
  });
  conversation.add(copies);
  return copies.map(({ _key: key }, at) => {
    const job: Job = {
      conversation,
      key,
      message,
      courier,
      // only the first of several answers
      replyToId: at === 0 ? targetIdOf(conversation, message) : Promise.resolve(null),
      tries: 0,
      release: conversation.hold(),
    };
    jobs.set(key, job);
    return job;
  });
}

const jobsOf = (chatId: string, keys: readonly string[]): Job[] =>
  keys.flatMap((key) => jobs.get(key) ?? []).filter(({ conversation }) => conversation.chatId === chatId);

export const outbox: Outbox = {
  send(chatId, message) {
    keepTextsOfClosingPage();
    const conversation = conversationOf(chatId);
    const kind = conversation.kind.get();
    // in a chat that may be secret the words would go out in the clear
    if (kind === null) return [];
    const courier =
      kind === "secret" ? sealedCourierFor(chatId, message.content) : courierFor(message.content);
    if (!courier) return [];
    const clientId = returnedIdOf(chatId, message) ?? newUuid();
    // given up too early: it has arrived meanwhile
    if (conversation.list.get()?.byKey[clientId]) return [clientId];
    const sent = prepare(conversation, message, courier, clientId);
    deliver(sent);
    return sent.map(({ key }) => key);
  },

  retry(chatId, keys) {
    const failed = jobsOf(chatId, keys).filter((job) => rowOf(job)?.delivery?.state === "failed");
    for (const job of failed) {
      const { conversation, key, message, courier } = job;
      if (rowOf(job)?.reply_to) {
        // what it answers may have failed as well, and have arrived since
        job.replyToId = job.replyToId.then((id) => id ?? targetIdOf(conversation, message));
      }
      const delivery: Delivery = courier.upload ? { state: "queued", percent: 0 } : { state: "sending" };
      conversation.change(key, (row) => ({ ...row, delivery }));
    }
    deliver(failed);
  },

  cancel(chatId, keys) {
    for (const job of jobsOf(chatId, keys).filter(isUnderWay)) {
      uploadAborts.cancel(job.key);
      job.conversation.change(job.key, (row) => ({ ...row, delivery: { state: "failed", cancelled: true } }));
    }
  },

  remove(chatId, keys) {
    outbox.cancel(chatId, keys);
    for (const job of jobsOf(chatId, keys)) {
      const row = rowOf(job);
      const url = row && localUrlOf({ ...row, ...row.opened?.fields });
      if (url) URL.revokeObjectURL(url);
    }
    conversationOf(chatId).remove(keys);
    for (const key of keys) forget(key);
  },
};

/** Gives back what an earlier page couldn't send, once a sync has told what of it has arrived. */
export function returnUnsent(chatId: string): void {
  const conversation = conversationOf(chatId);
  // what has arrived stands among the newest messages, which aren't there after a jump
  if (conversation.list.get()?.hasNewer !== false) return;
  // a sync may still be answered while this very page goes: its own texts are the next page's
  const isMeant = (text: UnsentText) => text.chatId === chatId && !jobs.has(text.clientId);
  for (const { clientId, message } of takeUnsent(isMeant)) {
    if (conversation.list.get()?.byKey[clientId]) continue;
    for (const job of prepare(conversation, message, courierFor(message.content), clientId)) {
      returnText(job);
      if (!rowOf(job)) forget(job.key);
    }
  }
}
