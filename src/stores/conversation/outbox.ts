import { after, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { toast } from "@/platform/toast";
import { ApiError } from "@/server/api";
import type { Message, ReplyRef } from "@/server/api/records";
import { ownProfile } from "@/stores/chats";
import { conversationOf } from "./conversations";
import { loaderOf } from "./loading/loader";
import { lastMessageText } from "./previews";
import { giveBack, returnedIdOf } from "./returning";
import { type Courier, courierFor } from "./sending";
import type { Conversation, Outbox, Outgoing, Row } from "./types";
import { keepUnsent, takeUnsent, type UnsentText } from "./unsent";
import { uploadAborts } from "./upload-aborts";
import { waits } from "./waits";

/** One message that the server may not have yet. */
interface Job {
  conversation: Conversation;
  key: string;
  message: Outgoing;
  courier: Courier;
  /** Asked for when it was sent: later the answered row may be out of sight. */
  replyToId: Promise<string | null>;
  /** Lets go of the conversation. */
  release: () => void;
}

type Outcome =
  | { state: "sent"; record: Message }
  | { state: "refused"; reason: string }
  /** Nobody knows whether it arrived. */
  | { state: "open"; reason: string };

const jobs = new Map<string, Job>();
/** The end of each chat's queue. */
const turns = new Map<string, Promise<void>>();
/** Texts that wait for an upload which they answer; the others go ahead of them. */
const beside = new Set<string>();

function forget(key: string): void {
  jobs.get(key)?.release();
  jobs.delete(key);
}

const rowOf = ({ conversation, key }: Pick<Job, "conversation" | "key">): Row | undefined =>
  conversation.list.get()?.byKey[key];

function isUnderWay(job: Job): boolean {
  const delivery = rowOf(job)?.delivery;
  return delivery !== undefined && delivery.state !== "failed";
}

/** The server heard it and said no; a gateway's answer says nothing of what became of it. */
const isRefusal = (error: unknown): boolean =>
  error instanceof ApiError && Boolean(error.status && error.status < 500 && error.status !== 408);

const reasonOf = (error: unknown): string =>
  (error instanceof Error && error.message) || translate("Неизвестная ошибка");

async function post(job: Job, copy: Row): Promise<Outcome> {
  const { conversation, courier, message } = job;
  try {
    const replyToId = await job.replyToId;
    const reply = await courier.post({
      chatId: conversation.chatId,
      copy,
      message,
      replyToId,
      options: { limitMs: waits.answer },
    });
    if (reply.id) return { state: "sent", record: reply as Message };
    const refusal = "error" in reply ? String(reply.error) : "";
    return refusal
      ? { state: "refused", reason: translate(refusal) }
      : { state: "open", reason: translate("Не удалось прочитать ответ сервера") };
  } catch (error) {
    return { state: isRefusal(error) ? "refused" : "open", reason: reasonOf(error) };
  }
}

const pause = (ms: number): Promise<void> => new Promise((resolve) => void after(ms, resolve));

async function attempt(job: Job): Promise<void> {
  const { conversation, key } = job;
  const copy = rowOf(job);
  if (!copy || !isUnderWay(job)) return; // taken back while it waited
  const answer = post(job, copy);
  // a live event may bring it first
  const outcome = await Promise.race([answer, conversation.serverId(key).then(() => null)]);
  if (!outcome) return;
  if (outcome.state === "sent") {
    conversation.settle(key, outcome.record);
    return;
  }
  // only a sync that was answered tells what became of it
  while (outcome.state === "open" && isUnderWay(job) && !(await loaderOf(conversation.chatId).sync())) {
    await pause(waits.retry);
  }
  if (isUnderWay(job)) fail(job, outcome.reason);
}

function fail(job: Job, reason: string): void {
  toast.error(translate("Ошибка отправки: {error}", { error: reason }));
  returnText(job);
}

/** Back to where it was written; where there is no room the row stays and can be sent again. */
function returnText({ conversation, key, message, courier }: Job): void {
  const { chatId, kind } = conversation;
  if (courier.isGivenBack && giveBack(chatId, kind.get(), message, key)) conversation.remove([key]);
  else conversation.change(key, (row) => ({ ...row, delivery: { state: "failed", cancelled: false } }));
}

function inTurn(chatId: string, act: () => Promise<void>): Promise<void> {
  const turn = (turns.get(chatId) ?? Promise.resolve()).then(act);
  const end = turn.catch(() => {}); // whatever went wrong with one, the others follow
  turns.set(chatId, end);
  return turn;
}

async function deliver(job: Job): Promise<void> {
  const { conversation, key, message, courier } = job;
  const target = message.replyTo?.key;
  const delivery = target && rowOf({ conversation, key: target })?.delivery;
  if (target && delivery && (delivery.state !== "sending" || beside.has(target))) {
    beside.add(key);
    await job.replyToId;
    beside.delete(key);
  }
  await (courier.isInTurn ? inTurn(conversation.chatId, () => attempt(job)) : attempt(job));
  if (!rowOf(job)?.delivery) forget(key);
}

function replyRefOf(conversation: Conversation, { replyTo }: Outgoing): ReplyRef | null {
  const target = replyTo && conversation.list.get()?.byKey[replyTo.key];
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
function prepare(conversation: Conversation, message: Outgoing, courier: Courier, clientId: string): Job[] {
  const profile = ownProfile.get();
  const now = Date.now();
  const replyToId = message.replyTo ? conversation.serverId(message.replyTo.key) : Promise.resolve(null);
  const copies = courier.draw(message.content).map((fields, at): Row => {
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
      delivery: { state: "sending" },
      ...fields,
    };
  });
  conversation.add(copies);
  return copies.map(({ _key: key }) => {
    const job: Job = { conversation, key, message, courier, replyToId, release: conversation.hold() };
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
    const courier = courierFor(message.content);
    // in a secret chat, or one that may be secret, the words would go out in the clear
    if (!courier || kind === null || kind === "secret") return [];
    const clientId = returnedIdOf(chatId, message) ?? newUuid();
    // given up too early: it has arrived meanwhile
    if (conversation.list.get()?.byKey[clientId]) return [clientId];
    const sent = prepare(conversation, message, courier, clientId);
    for (const job of sent) void deliver(job);
    return sent.map(({ key }) => key);
  },

  retry(chatId, keys) {
    for (const job of jobsOf(chatId, keys)) {
      if (rowOf(job)?.delivery?.state !== "failed") continue;
      job.conversation.change(job.key, (row) => ({ ...row, delivery: { state: "sending" } }));
      void deliver(job);
    }
  },

  cancel(chatId, keys) {
    for (const job of jobsOf(chatId, keys).filter(isUnderWay)) {
      uploadAborts.cancel(job.key);
      job.conversation.change(job.key, (row) => ({ ...row, delivery: { state: "failed", cancelled: true } }));
    }
  },

  remove(chatId, keys) {
    outbox.cancel(chatId, keys);
    conversationOf(chatId).remove(keys);
    for (const key of keys) forget(key);
  },
};

/** Gives back what an earlier page couldn't send, once a sync has told what of it has arrived. */
export function returnUnsent(chatId: string): void {
  const conversation = conversationOf(chatId);
  // a sync may still be answered while this very page goes: its own texts are the next page's
  const isMeant = (text: UnsentText) => text.chatId === chatId && !jobs.has(text.clientId);
  for (const { clientId, message } of takeUnsent(isMeant)) {
    const courier = courierFor(message.content);
    if (!courier || conversation.list.get()?.byKey[clientId]) continue;
    for (const job of prepare(conversation, message, courier, clientId)) {
      returnText(job);
      if (!rowOf(job)) forget(job.key);
    }
  }
}

let isKeeping = false;

/** From the first message on: a page that goes leaves its unanswered texts to the next one. */
function keepTextsOfClosingPage(): void {
  if (isKeeping || typeof window === "undefined") return;
  isKeeping = true;
  const mayBeKept = (job: Job) => {
    const kind = job.conversation.kind.get();
    return rowOf(job)?.delivery && job.courier.isGivenBack && kind !== null && kind !== "secret";
  };
  listen(window, "pagehide", () => {
    const texts = [...jobs.values()].filter(mayBeKept);
    keepUnsent(
      texts.map(({ conversation, key, message }) => ({
        chatId: conversation.chatId,
        clientId: key,
        message,
      })),
    );
  });
  // it comes back as it was, and goes on sending
  listen(window, "pageshow", () => void takeUnsent(({ clientId }) => jobs.has(clientId)));
}
