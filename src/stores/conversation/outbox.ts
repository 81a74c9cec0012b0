import { newUuids } from "@/platform/ids";
import { tellAfter } from "@/platform/store";
import type { ReplyRef } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import { conversationOf } from "./conversations";
import { createJob, letters, obeyBy, targetIdOf, waitingDelivery } from "./delivering";
import { isUnderWay, type Job, jobs, rowOf } from "./jobs";
import { packMessage } from "./packing";
import { lastMessageText } from "./previews";
import { sealedCourierFor } from "./secret/couriers";
import { type Courier, courierFor } from "./sending";
import { orderElsewhere } from "./tabs";
import type { Conversation, Outbox, Outgoing, Row } from "./types";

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

/** Shows a message as it will look, one copy for each that the server will make of it. */
function drawCopies(conversation: Conversation, message: Outgoing, courier: Courier): Row[] {
  const profile = ownProfile.get();
  const now = Date.now();
  const drawn = courier.draw(message.content, conversation.chatId);
  const keys = newUuids(drawn.length);
  const copies = drawn.map((fields, at): Row => {
    const key = keys[at]!;
    return {
      // never sent to the server: records just can't do without an id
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
  return copies;
}

/** Messages of one line go out one after another. A film has another line than words: it mustn't hold them up. */
function lineOf({ conversation: { chatId }, key, message, courier, replyToId }: Job): string {
  if (!courier.isInTurn) return "recording" in message.content ? `${chatId}/spoken` : `${chatId}/files`;
  // an answer to a file still being uploaded waits for it in a line of its own, so that other messages needn't
  const targetLine = replyToId instanceof Promise && letters.letterOf(message.replyTo!.key)?.line;
  return targetLine && targetLine !== chatId ? `${chatId}/${key}` : chatId;
}

const jobsOf = (chatId: string, keys: readonly string[]): Job[] =>
  keys.flatMap((key) => jobs.get(key) ?? []).filter(({ conversation }) => conversation.chatId === chatId);

const keysOf = (some: readonly Job[]): string[] => some.map(({ key }) => key);

const order = (chatId: string, act: "retry" | "cancel" | "remove", keys: readonly string[]): void => {
  for (const key of keys) orderElsewhere(conversationOf(chatId), { act, key });
};

function send(
  chatId: string,
  { isHeld = false, ...message }: Parameters<Outbox["send"]>[1],
): readonly string[] {
  const conversation = conversationOf(chatId);
  const kind = conversation.kind.get();
  // a chat of unknown kind may be secret: the words would go out unencrypted
  if (kind === null) return [];
  const courier = kind === "secret" ? sealedCourierFor(chatId, message.content) : courierFor(message.content);
  if (!courier) return [];
  const copies = drawCopies(conversation, message, courier);
  const packed = copies.map((copy, at) => {
    const job = createJob(chatId, copy._key, message, courier);
    // of several files only the first one answers the message
    if (at === 0) job.replyToId = targetIdOf(job);
    return packMessage(job, copy, lineOf(job));
  });
  letters.send(packed, { isKept: kind !== "secret", isHeld });
  const keys = copies.map(({ _key }) => _key);
  if (isHeld) {
    conversation.change(keys, (row) => ({ ...row, delivery: { state: "failed", cancelled: false } }));
  }
  return keys;
}

export const outbox: Outbox = {
  // the message leaves before its row is drawn
  send: (chatId, message) => tellAfter(() => send(chatId, message)),

  retry(chatId, keys) {
    order(chatId, "retry", keys);
    const failed = jobsOf(chatId, keys).filter((job) => rowOf(job)?.delivery?.state === "failed");
    for (const job of failed) {
      // the answered message may have failed as well, and have been sent since
      if (rowOf(job)?.reply_to && !job.replyToId) job.replyToId = targetIdOf(job);
      job.conversation.change(job.key, (row) => ({ ...row, delivery: waitingDelivery(job) }));
    }
    letters.retry(keysOf(failed));
  },

  cancel(chatId, keys) {
    order(chatId, "cancel", keys);
    const stopped = jobsOf(chatId, keys).filter(isUnderWay);
    letters.stop(keysOf(stopped));
    for (const { conversation, key } of stopped) {
      conversation.change(key, (row) => ({ ...row, delivery: { state: "failed", cancelled: true } }));
    }
  },

  pause(chatId, keys) {
    const paused = keysOf(jobsOf(chatId, keys).filter(isUnderWay));
    letters.stop(paused);
    return () => letters.retry(paused);
  },

  change(chatId, key, { text, entities }) {
    const words = { text, entities: [...entities] };
    if (orderElsewhere(conversationOf(chatId), { act: "change", key, words })) return true;
    const [job] = jobsOf(chatId, [key]);
    const row = job && rowOf(job);
    if (!row?.delivery || !("text" in job!.message.content)) return false;
    const { conversation, message } = job!;
    job!.message = { ...message, content: { ...message.content, text, entities } };
    const fields = { content: text || null, entities: [...entities] };
    conversation.change(key, (held) =>
      held.opened
        ? { ...held, opened: { ...held.opened, fields: { ...held.opened.fields, ...fields } } }
        : { ...held, ...fields },
    );
    const mayHaveArrived = Boolean(letters.letterOf(key)?.triedAt);
    return letters.change(key, (body) => ({
      ...body,
      ...(body.copy && { copy: { ...body.copy, ...fields } }),
      ...(body.content && { content: { ...body.content, text, entities } }),
      isChanged: body.isChanged || mayHaveArrived,
    }));
  },

  remove(chatId, keys) {
    order(chatId, "remove", keys);
    const conversation = conversationOf(chatId);
    const known = keysOf(jobsOf(chatId, keys));
    // a message that may have arrived stays hidden until the server has said so, and is deleted there
    conversation.hide(known);
    letters.remove(known);
    conversation.remove(keys.filter((key) => !known.includes(key)));
  },
};

obeyBy((chatId, order) => {
  if (order.act === "change") outbox.change(chatId, order.key, order.words);
  else outbox[order.act](chatId, [order.key]);
});
