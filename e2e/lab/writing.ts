/**
 * One person who writes into a chat without a break and checks what the chat shows: the client's stores and its
 * transport, without a screen. What the person remembers is stored, since the page may be loaded anew.
 */
import { readStoredJson, writeStored } from "@/platform/storage";
import {
  type Content,
  deleteWithUndo,
  editMessage,
  finishDelete,
  loaderOf,
  type Row,
  setWaits,
  takeReturned,
} from "@/stores/conversation";
import { setPace } from "@/stores/outgoing";
import { ownProfile } from "@/stores/profile";
import { startChatting } from "./chatting";
import { kindOf, photoNames, secondsOf, titleOf, UNWANTED, WRONG } from "./plot";

export interface Task {
  chatId: string;
  /** Begins every text. */
  name: string;
  count: number;
  /** So long a message waits for its answer. */
  patienceMs: number;
}

/** What the person remembers when the page is loaded anew. */
interface Memory {
  written: number;
  /** Lies in the text field. */
  field: string;
  /** Sent once more by hand: such a text may come after later ones. */
  again: string[];
  /** Stood there twice at the same time. */
  doubled: string[];
  /** Had arrived, and was gone again. */
  vanished: string[];
}

const MEMORY = "lab:memory";
/** With so many messages under way the person waits before writing more. */
const MOST_UNDER_WAY = 12;
const LONGEST_BURST = 6;
const LONGEST_PAUSE_MS = 200;
/** Only the newest rows are checked for texts that stand twice or disappear. */
const LOOKED_AT = 60;

/** One white point. */
const PICTURE =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGP6DwABBQECz6AuzQAAAABJRU5ErkJggg==";

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const remembered = readStoredJson(MEMORY) as Memory | null;
const memory: Memory = remembered ?? { written: 0, field: "", again: [], doubled: [], vanished: [] };
const remember = () => writeStored(MEMORY, JSON.stringify(memory), "device");

function photoOf(name: string) {
  const bytes = Uint8Array.from(atob(PICTURE), (char) => char.charCodeAt(0));
  const file = new File([bytes], name, { type: "image/png" });
  return { id: name, file, mode: "photo" as const, url: URL.createObjectURL(file), dims: { w: 1, h: 1 } };
}

function contentOf(name: string, number: number): Content {
  const title = `${name} ${number}`;
  const text = (words: string, files: string[] = []): Content => ({
    text: words,
    entities: [],
    files: files.map(photoOf),
  });
  switch (kindOf(number)) {
    case "photo":
      return text(title, [title]);
    case "album":
      return text(title, photoNames(title));
    case "edit":
      return text(title + WRONG);
    case "deletion":
      return text(title + UNWANTED);
    case "voice": {
      const file = new File([title], "voice.webm", { type: "audio/webm" });
      const seconds = secondsOf(name, number);
      return { recording: { file, kind: "audio", seconds, mirror: false, flip: false } };
    }
    default:
      return text(title);
  }
}

/** Begins to write, or goes on after the page was loaded anew. */
export function write({ chatId, name, count, patienceMs }: Task) {
  // shortens the client's timeouts from up to a minute to about a second
  setWaits({ answer: patienceMs, sync: 1000, poll: 300, connectedPoll: 1500 });
  setPace({ firstPause: 100, longestPause: 1000, lateArrival: 2000, heirless: 500 });
  const { list, hidden, leaving, outbox, rows, follow } = startChatting(chatId);
  const loader = loaderOf(chatId);
  const rowsThat = (state: "open" | "failed") =>
    rows().filter(({ delivery }) => delivery && (delivery.state === "failed") === (state === "failed"));
  const ownThat = (isMeant: (title: string) => boolean) =>
    rows().filter(
      (row) => isMeant(titleOf(row)) && titleOf(row).startsWith(`${name} `) && !hidden.get().has(row._key),
    );

  takeReturned(chatId, ({ content }) => {
    if (memory.field || !("text" in content)) return false;
    memory.field = content.text;
    remember();
    return true;
  });
  /** Messages that are going to be changed or deleted: it is no fault when they disappear. */
  const isPassing = (title: string) => title.endsWith(WRONG) || title.endsWith(UNWANTED);
  let seen: readonly Row[] = [];
  const look = () => {
    const now = rows();
    const looked = now.slice(-LOOKED_AT);
    const titles = looked.map(titleOf);
    const doubled = titles.filter((title, at) => titles.indexOf(title) !== at);
    const [oldest] = now;
    const vanished = seen
      .filter(({ created_at }) => oldest && created_at >= oldest.created_at)
      .map(titleOf)
      .filter((title) => !isPassing(title) && !titles.includes(title))
      .filter((title) => !now.some((row) => titleOf(row) === title));
    seen = looked.filter(({ delivery }) => !delivery);
    if (doubled.length + vanished.length === 0) return;
    memory.doubled.push(...doubled);
    memory.vanished.push(...vanished);
    remember();
  };
  // once all have heard of the change: new words of a message are laid over its record only then, before the next frame
  list.subscribe(() => queueMicrotask(look));
  follow();

  /** It may be changed before or after it arrives. */
  const rememberAgain = (title: string) => memory.again.push(title, title.replace(WRONG, ""));
  const sendAgain = () => {
    const failed = rowsThat("failed");
    for (const row of failed) rememberAgain(titleOf(row));
    outbox.retry(
      chatId,
      failed.map(({ _key }) => _key),
    );
    const { field } = memory;
    if (field) {
      memory.field = "";
      rememberAgain(field);
      const content = { text: field, entities: [], files: [] };
      if (outbox.send(chatId, { content }).length === 0) memory.field = field;
    }
    remember();
  };
  /** Corrects a text that ends in `WRONG`, and deletes one that ends in `UNWANTED`. */
  const thinkBetter = () => {
    const [wrong] = ownThat((title) => title.endsWith(WRONG));
    if (wrong) {
      const text = titleOf(wrong).replace(WRONG, "");
      void editMessage(chatId, wrong._key, { text, entities: [] }).catch(() => {});
    }
    const [unwanted] = ownThat((title) => title.endsWith(UNWANTED));
    if (!unwanted) return;
    deleteWithUndo(chatId, [unwanted._key], "all");
    finishDelete();
  };
  /** Also those out of sight whose deletion the server hasn't heard of yet. */
  const isOwnPassing = (row: Row) => isPassing(titleOf(row)) && titleOf(row).startsWith(`${name} `);
  const isDone = () =>
    memory.written === count &&
    !memory.field &&
    rows().every((row) => row.delivery === undefined && row.opened === undefined && !isOwnPassing(row));
  let isResting = false;
  const writeAll = async () => {
    while (!ownProfile.get()) await pause(50);
    while (!isResting) {
      sendAgain();
      thinkBetter();
      const burst = Math.ceil(Math.random() * LONGEST_BURST);
      for (let at = 0; at < burst && memory.written < count; at++) {
        if (rowsThat("open").length >= MOST_UNDER_WAY) break;
        if (outbox.send(chatId, { content: contentOf(name, memory.written + 1) }).length === 0) break;
        memory.written += 1;
        remember();
      }
      await pause(Math.random() * LONGEST_PAUSE_MS);
    }
  };

  void writeAll();

  return {
    /** Writes no more on this page. */
    rest: () => {
      isResting = true;
    },
    /** How much is written; whether all of it has arrived. */
    progress: () => ({ written: memory.written, isDone: isDone() }),
    /** Everything that the chat shows, from its first message on. */
    async read() {
      while (!(await loader.syncNewMessages())) await pause(100);
      while (list.get()?.hasOlder) if (!(await loader.loadOlderMessages())) await pause(100);
      // what the other one has deleted goes with an effect
      while (leaving.get().size > 0) await pause(100);
      const { again, doubled, vanished } = memory;
      return { texts: rows().map(titleOf), again, doubled, vanished };
    },
  };
}

declare global {
  var writer: ReturnType<typeof write>;
}
