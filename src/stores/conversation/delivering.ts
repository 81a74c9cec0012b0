import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { ApiError } from "@/server/api";
import type { Message, UploadResult } from "@/server/api/records";
import { keepLocalMedia } from "@/server/media";
import { forget, isUnderWay, type Job, rowOf } from "./jobs";
import { loaderOf } from "./loading/loader";
import { giveBack } from "./returning";
import { localUrlOf } from "./sending/local-url";
import type { Delivery, Row } from "./types";
import { uploadAborts } from "./upload-aborts";
import { waits } from "./waits";

type Outcome =
  | { state: "sent"; record: Message }
  | { state: "refused"; reason: string }
  /** Nobody knows whether it arrived. */
  | { state: "open"; reason: string };

/** The end of each chat's queue. */
const turns = new Map<string, Promise<void>>();
/** Texts that wait for an upload which they answer; the others go ahead of them. */
const beside = new Set<string>();

/** The server heard it and said no; a gateway's answer says nothing of what became of it. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ApiError && Boolean(error.status && error.status < 500 && error.status !== 408);

const reasonOf = (error: unknown): string => (error instanceof Error ? error.message : "");

const pause = (ms: number): Promise<void> => new Promise((resolve) => void after(ms, resolve));

/** What an upload's number says: while the server works on the file it is below zero. */
const deliveryAt = (percent: number): Delivery =>
  percent < 0 ? { state: "processing", percent: 100 } : { state: "uploading", percent };

/** Brings a copy's file to the server, and shows how far it is. */
export async function uploadCopy(
  { conversation, key, courier }: Pick<Job, "conversation" | "key" | "courier">,
  copy: Row,
  signal: AbortSignal,
): Promise<UploadResult | undefined> {
  if (!courier.upload) return undefined;
  const show = (percent: number) => {
    if (!signal.aborted) conversation.change(key, (row) => ({ ...row, delivery: deliveryAt(percent) }));
  };
  show(0);
  const file = await courier.upload(copy, show, signal);
  show(100);
  const url = localUrlOf(copy);
  // before the message has the file's new address
  if (url && file?.file_url && !signal.aborted) keepLocalMedia(file.file_url, url);
  return file;
}

/** Brings the message's file to the server; false when it wasn't, and the user knows. */
async function bringFile(job: Job, copy: Row): Promise<boolean> {
  if (!job.courier.upload || job.file) return true;
  const signal = uploadAborts.start(job.key);
  try {
    const file = await uploadCopy(job, copy, signal);
    if (signal.aborted) return false;
    job.file = file;
    return true;
  } catch (error) {
    if (!signal.aborted) fail(job, reasonOf(error));
    return false;
  } finally {
    uploadAborts.done(job.key, signal);
  }
}

async function post(job: Job, copy: Row): Promise<Outcome> {
  const { conversation, courier, message, file } = job;
  try {
    const replyToId = await job.replyToId;
    const reply = await courier.post({
      chatId: conversation.chatId,
      copy,
      message,
      replyToId,
      file,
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

async function attempt(job: Job, isWanted: () => boolean): Promise<void> {
  const { conversation, key } = job;
  const copy = rowOf(job);
  // taken back while it waited
  if (!copy || !isWanted() || !(await bringFile(job, copy))) return;
  const answer = post(job, copy);
  // a live event may bring it first
  const outcome = await Promise.race([answer, conversation.serverId(key).then(() => null)]);
  if (!outcome) return;
  if (outcome.state === "sent") {
    conversation.settle(key, outcome.record);
    return;
  }
  // only a sync that was answered tells what became of it
  while (outcome.state === "open" && isWanted() && !(await loaderOf(conversation.chatId).syncNewMessages())) {
    await pause(waits.retry);
  }
  if (!isWanted()) return;
  // what was refused may have been the file
  if (outcome.state === "refused") job.file = undefined;
  fail(job, outcome.reason);
}

function fail(job: Job, reason: string): void {
  const { isGivenBack, complain } = job.courier;
  if (complain) toast.error(complain(reason));
  else if (isGivenBack)
    toast.error(translate("Ошибка отправки: {error}", { error: reason || translate("Неизвестная ошибка") }));
  // the files of an album fail together
  else toast.error(translate("Не удалось отправить — нажми «Повторить»"), { id: "send-failed" });
  returnText(job);
}

/** Back to where it was written; where there is no room the row stays and can be sent again. */
export function returnText({ conversation, key, message, courier }: Job): void {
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

async function deliverOne(job: Job, tries: number): Promise<void> {
  const { conversation, key, message, courier } = job;
  const isWanted = () => job.tries === tries && isUnderWay(job);
  const target = message.replyTo?.key;
  const delivery = target && rowOf({ conversation, key: target })?.delivery;
  if (target && delivery && (delivery.state !== "sending" || beside.has(target))) {
    beside.add(key);
    await job.replyToId;
    beside.delete(key);
  }
  const act = () => attempt(job, isWanted);
  await (courier.isInTurn ? inTurn(conversation.chatId, act) : act());
  if (!rowOf(job)?.delivery) forget(key);
}

/** Sends what is meant to go now; the files among it one after another. */
export function deliver(sent: readonly Job[]): void {
  let line = Promise.resolve();
  for (const job of sent) {
    job.tries += 1;
    const { tries } = job;
    if (job.courier.upload) line = line.then(() => deliverOne(job, tries)).catch(() => {});
    else void deliverOne(job, tries);
  }
}
