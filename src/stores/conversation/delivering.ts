import { Cleanup } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import type { Message, UploadResult } from "@/server/api/records";
import { readMessages } from "@/server/cache";
import { isRefusedForGood } from "@/server/http";
import { keepLocalMedia } from "@/server/media";
import { toTimestamp } from "@/stores/chats";
import { showLostWords } from "@/stores/lost-words";
import { createOutgoing, type Letter, type RestoredLetter } from "@/stores/outgoing";
import { ownProfile } from "@/stores/profile";
import { changeSent, returnChange } from "./changing";
import { conversationOf, watchArrivedRows } from "./conversations";
import { type Job, jobs, rowOf } from "./jobs";
import { loaderOf } from "./loading/loader";
import { type MessageBody, unpackMessage } from "./packing";
import { recogniseCopies, signOf } from "./recognising";
import { giveBack, isChatGone, returnWords } from "./returning";
import { courierFor } from "./sending";
import { localUrlOf } from "./sending/local-url";
import { type Order, tellOtherTabs } from "./tabs";
import type { Conversation, Delivery, Outgoing, Row } from "./types";
import { forgetPercent, notePercent } from "./uploads";
import { tellWaiting } from "./waiting";
import { waits } from "./waits";

/** How many pages back a message is looked for that may have arrived long ago. */
const MOST_PAGES_BACK = 20;

const reasonOf = (error: unknown): string => (error instanceof Error ? error.message : "");

/** What an upload's number says: while the server works on the file it is below zero. */
const deliveryAt = (percent: number): Extract<Delivery, { percent: number }> =>
  percent < 0 ? { state: "processing", percent: 100 } : { state: "uploading", percent };

/** How a copy looks before its turn comes. */
export const waitingDelivery = ({ courier }: Pick<Job, "courier">): Delivery =>
  courier.upload ? { state: "queued", percent: 0 } : { state: "sending" };

/** Brings a copy's file to the server, and shows how far it is. */
export async function uploadCopy(
  { conversation, key, courier }: Pick<Job, "conversation" | "key" | "courier">,
  copy: Row,
  signal: AbortSignal,
): Promise<UploadResult | undefined> {
  if (!courier.upload) return undefined;
  const show = (percent: number) => {
    if (signal.aborted) return;
    const delivery = deliveryAt(percent);
    conversation.change(key, (row) => (row.delivery ? { ...row, delivery } : row));
  };
  let isProcessing = false;
  const tell = (percent: number) => {
    notePercent(key, deliveryAt(percent).percent);
    if (isProcessing !== percent < 0) show(percent);
    isProcessing = percent < 0;
  };
  show(0);
  const file = await courier.upload(copy, tell, signal).finally(() => forgetPercent(key));
  show(100);
  const url = localUrlOf(copy);
  // kept before the message gets the file's new address: the picture would be downloaded again
  if (url && file?.file_url && !signal.aborted) keepLocalMedia(file.file_url, url);
  return file;
}

const showDelivery = ({ conversation, key }: Job, delivery: Delivery): void =>
  conversation.change(key, (row) => (row.delivery ? { ...row, delivery } : row));

/** What a message needs before it can be posted: its file on the server, and the id of what it answers. */
async function prepare(job: Job, needsFile: boolean, signal: AbortSignal): Promise<Partial<MessageBody>> {
  job.replyToId = await job.replyToId;
  const copy = rowOf(job);
  const known = { replyToId: job.replyToId };
  if (!needsFile || !copy || signal.aborted) return known;
  try {
    return { ...known, file: await uploadCopy(job, copy, signal) };
  } catch (error) {
    if (!signal.aborted) showDelivery(job, waitingDelivery(job));
    throw error;
  }
}

/** The server's refusals also come as successes that name an error. */
function refusalIn(reply: Partial<Message>): ApiError | null {
  const reason = "error" in reply ? String(reply.error) : "";
  return reason ? Object.assign(new ApiError(reason), { status: 400 }) : null;
}

async function post({ id, body, triedAt }: Letter<MessageBody>): Promise<void> {
  const job = jobs.get(id);
  const copy = job && rowOf(job);
  // a live event or a sync has brought the message already
  if (!job || !copy?.delivery) return;
  const { conversation, courier, message, replyToId } = job;
  // the chat has turned out to be secret since this was written: the words would go out unencrypted
  if (body.copy && conversation.kind.get() === "secret") {
    throw Object.assign(new ApiError("Не удалось отправить"), { status: 400 });
  }
  conversation.begin(id, { since: triedAt ?? undefined });
  const reply = await courier.post({
    chatId: body.chatId,
    copy,
    message,
    replyToId: replyToId instanceof Promise ? null : replyToId,
    file: body.file,
    options: { limitMs: waits.answer, isOnce: true },
  });
  if (!reply.id) throw refusalIn(reply) ?? new Error(translate("Не удалось прочитать ответ сервера"));
  // also after a cancel: only this answer says which message of the server is this copy's
  conversation.settle(id, reply as Message);
}

/** Whether the server has the message: fails unless a sync was answered, since nothing else can tell. */
async function hasArrived({ id, body: { chatId }, triedAt }: Letter<MessageBody>): Promise<boolean> {
  const loader = loaderOf(chatId);
  const { list } = loader.conversation;
  const isOpen = () => list.get()?.byKey.get(id)?.delivery !== undefined;
  if (!(await loader.syncNewMessages())) throw new Error("Nobody can tell");
  for (let page = 0; isOpen() && triedAt && page < MOST_PAGES_BACK; page += 1) {
    const held = list.get();
    const oldest = held?.order.map((key) => held.byKey.get(key)!).find(({ delivery }) => !delivery);
    if (!held?.hasOlder || !oldest || oldest.created_at < triedAt) break;
    if (!(await loader.loadOlderMessages())) throw new Error("Nobody can tell");
  }
  return !isOpen();
}

const complaint = (reason: string): string =>
  translate("Ошибка отправки: {error}", { error: reason || translate("Неизвестная ошибка") });

function complain({ courier: { isGivenBack, complain: say } }: Job, reason: string): void {
  if (say) toast.error(say(reason));
  else if (isGivenBack) toast.error(complaint(reason));
  // the files of an album fail together
  else toast.error(translate("Не удалось отправить — нажми «Повторить»"), { id: "send-failed" });
}

/** Gives the words back to the text field; where that isn't free the row stays, and can be sent again. */
function refused({ id, body }: Letter<MessageBody>, error: unknown): void {
  const job = jobs.get(id);
  if (!job) return;
  const { conversation, message, courier } = job;
  const lostText = isChatGone(conversation.chatId) && "text" in message.content && message.content.text;
  // nothing of a secret chat is written to the device
  if (lostText) showLostWords(complaint(reasonOf(error)), lostText, { isKept: body.copy !== null });
  else complain(job, reasonOf(error));
  // the server may have refused the uploaded file: a retry uploads it anew
  letters.change(id, ({ file: _, ...body }) => body);
  const isBack = courier.isGivenBack && giveBack(conversation.chatId, conversation.kind.get(), message);
  if (isBack || (courier.isGivenBack && lostText)) letters.remove([id]);
  else showDelivery(job, { state: "failed", cancelled: false });
}

/** The copies of an earlier page whose messages stand in the list already. */
function findArrived(
  { list }: Conversation,
  left: ReadonlyArray<RestoredLetter<MessageBody>>,
): ReadonlySet<string> {
  const held = list.get();
  const rows = held?.order.map((key) => held.byKey.get(key)!).filter(({ delivery }) => !delivery) ?? [];
  const begun = left.flatMap(({ id, body: { copy }, triedAt }) =>
    copy && triedAt ? { key: id, sign: signOf(copy), since: toTimestamp(triedAt) } : [],
  );
  return new Set(recogniseCopies(null, rows, begun, ownProfile.get()?.id).values());
}

/** Puts the copies of an earlier page back where they stood. */
async function restoreChat(chatId: string, left: ReadonlyArray<RestoredLetter<MessageBody>>): Promise<void> {
  const conversation = conversationOf(chatId);
  const release = conversation.hold();
  // without the messages before them the copies would look like the whole chat
  const cached = conversation.list.get() ? null : await readMessages(chatId);
  if (cached && !conversation.list.get()) {
    const { messages, hasMore, syncedAt } = cached;
    conversation.take({ from: "newest", messages, hasOlder: hasMore, hasNewer: false, asOf: syncedAt });
  }
  const found = findArrived(conversation, left);
  for (const letter of left) {
    if (found.has(letter.id)) {
      letters.arrived(letter.id);
      continue;
    }
    const { row, message } = unpackMessage(letter);
    const job = createJob(chatId, letter.id, message);
    const failed: Delivery = { state: "failed", cancelled: letter.state === "stopped" };
    const isFailed = letter.state === "refused" || letter.state === "stopped";
    conversation.add([{ ...row, delivery: isFailed ? failed : waitingDelivery(job) }]);
    const { replyToId } = letter.body;
    job.replyToId = replyToId === undefined ? targetIdOf(job) : replyToId;
    if (letter.state === "takenBack") conversation.hide([letter.id]);
    if (letter.triedAt) conversation.begin(letter.id, { since: letter.triedAt });
  }
  release();
}

/** The server's id of what a message answers, at once when it is known. */
export function targetIdOf({ conversation, message: { replyTo } }: Job): Job["replyToId"] {
  if (!replyTo) return null;
  const target = conversation.rowOf(replyTo.key);
  return target && !target.delivery ? target.id : conversation.serverId(replyTo.key);
}

let obey = (_chatId: string, _order: Order): void => {};

/** The outbox hands in how it carries out what other tabs ask for: it imports this file, which can't import it. */
export const obeyBy = (act: typeof obey): void => void (obey = act);

export function createJob(
  chatId: string,
  key: string,
  message: Outgoing,
  courier = courierFor(message.content),
): Job {
  const conversation = conversationOf(chatId);
  const cleanup = new Cleanup();
  const job: Job = { conversation, key, message, courier, replyToId: null, release: () => cleanup.run() };
  cleanup.add(conversation.hold());
  cleanup.add(tellWaiting(conversation));
  cleanup.add(tellOtherTabs(job, (order) => obey(chatId, order)));
  jobs.set(key, job);
  return job;
}

const marksOf = (entities: Row["entities"]): string =>
  JSON.stringify((entities ?? []).map(({ type, offset, length }) => [type, offset, length]));

/** A message changed on its way may have arrived with its older words: sends the change after it. */
async function changeArrived({ conversation, message }: Job, key: string): Promise<void> {
  const { chatId, kind } = conversation;
  const row = conversation.rowOf(key);
  if (!row || row.delivery || !("text" in message.content)) return;
  const { text, entities = [] } = message.content;
  const isSame = (row.content ?? "") === text && marksOf(row.entities) === marksOf([...entities]);
  // a secret message still shows the words written here, whatever was sent: no comparison can tell
  if (isSame && kind.get() !== "secret") return;
  const words = { text, entities };
  await changeSent(chatId, key, words).catch(() => returnChange(chatId, words));
}

/** Deletes a message from the server that had arrived before its author removed it here. */
async function takeBack({ id, body: { chatId } }: Letter<MessageBody>): Promise<void> {
  const conversation = conversationOf(chatId);
  const row = conversation.rowOf(id);
  if (!row || row.delivery) return;
  try {
    await api.removeMessage(row.id, "all");
  } catch (error) {
    if (isRefusedForGood(error) && (error as ApiError).status !== 404) {
      conversation.hide([id], false);
      toast.error(translate("Не удалось удалить"));
    }
    throw error;
  }
  conversation.take({ from: "sync", messages: [], deleted: [row.id] });
}

function ended({ id, body }: Letter<MessageBody>): void {
  const job = jobs.get(id);
  if (!job) return;
  jobs.delete(id);
  const row = rowOf(job);
  if (row?.delivery) {
    const url = localUrlOf({ ...row, ...row.opened?.fields });
    if (url) URL.revokeObjectURL(url);
    job.conversation.remove([id]);
  } else if (body.isChanged) void changeArrived(job, id);
  job.release();
}

/** Every message that the server may not have yet. */
export const letters = createOutgoing<MessageBody>("message", {
  prepare({ id, body }, signal) {
    const job = jobs.get(id);
    const needsFile = job?.courier.upload !== undefined && !body.file;
    return job && (needsFile || job.replyToId instanceof Promise) ? prepare(job, needsFile, signal) : null;
  },
  post,
  hasArrived,
  refused,
  async restored(left) {
    const chats = new Set(left.map(({ body }) => body.chatId));
    await Promise.all(
      [...chats].map((id) =>
        restoreChat(
          id,
          left.filter(({ body }) => body.chatId === id),
        ),
      ),
    );
  },
  returnWords: ({ body }) => returnWords(body),
  takeBack,
  ended,
});

watchArrivedRows((key) => letters.arrived(key));
