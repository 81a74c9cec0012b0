/**
 * One person who writes texts into a chat as fast as they come to mind, and looks at what the chat shows: the client's
 * stores and its transport, without a screen. What the person remembers outlives the page, as a head does.
 */
import { readStoredJson, writeStored } from "@/platform/storage";
import { ownProfile } from "@/stores/chats";
import { loaderOf, type Row, setWaits, takeReturned } from "@/stores/conversation";
import { startChatting } from "./chatting";

export interface Task {
  chatId: string;
  /** Begins every text. */
  name: string;
  count: number;
}

/** What the person knows by themselves. */
interface Memory {
  written: number;
  /** Lies in the text field. */
  field: string;
  /** Sent once more by hand: such a text may stand behind later ones. */
  again: string[];
  /** Stood there twice at the same time. */
  doubled: string[];
  /** Had arrived, and was gone again. */
  vanished: string[];
}

const MEMORY = "lab:memory";
/** Nobody writes on and on while nothing goes out. */
const MOST_UNDER_WAY = 12;
const LONGEST_BURST = 6;
const LONGEST_PAUSE_MS = 200;
/** Both eyes are on the newest ones. */
const LOOKED_AT = 60;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const remembered = readStoredJson(MEMORY) as Memory | null;
const memory: Memory = remembered ?? { written: 0, field: "", again: [], doubled: [], vanished: [] };
const remember = () => writeStored(MEMORY, JSON.stringify(memory), "device");

/** Begins to write, or goes on after the page was loaded anew. */
export function write({ chatId, name, count }: Task) {
  // a minute of patience becomes a second
  setWaits({ answer: 500, sync: 1000, retry: 100, poll: 300, connectedPoll: 1500 });
  const { list, outbox, rows, follow } = startChatting(chatId);
  const loader = loaderOf(chatId);
  const rowsThat = (state: "open" | "failed") =>
    rows().filter(({ delivery }) => delivery && (delivery.state === "failed") === (state === "failed"));

  takeReturned(chatId, ({ content }) => {
    if (memory.field || !("text" in content)) return false;
    memory.field = content.text;
    remember();
    return true;
  });
  let seen: readonly Row[] = [];
  list.subscribe(() => {
    const now = rows();
    const looked = now.slice(-LOOKED_AT);
    const texts = looked.map(({ content }) => content!);
    const doubled = texts.filter((text, at) => texts.indexOf(text) !== at);
    const [oldest] = now;
    const vanished = seen
      .filter(({ created_at }) => oldest && created_at >= oldest.created_at)
      .filter(({ content }) => !texts.includes(content!) && !now.some((row) => row.content === content))
      .map(({ content }) => content!);
    seen = looked.filter(({ delivery }) => !delivery);
    if (doubled.length + vanished.length === 0) return;
    memory.doubled.push(...doubled);
    memory.vanished.push(...vanished);
    remember();
  });
  follow();

  const send = (text: string) => outbox.send(chatId, { content: { text, entities: [], files: [] } });
  const sendAgain = () => {
    const failed = rowsThat("failed");
    memory.again.push(...failed.map(({ content }) => content!));
    outbox.retry(
      chatId,
      failed.map(({ _key }) => _key),
    );
    const { field } = memory;
    if (field) {
      memory.field = "";
      memory.again.push(field);
      if (send(field).length === 0) memory.field = field;
    }
    remember();
  };
  const isDone = () =>
    memory.written === count && !memory.field && rows().every(({ delivery }) => delivery === undefined);
  const writeAll = async () => {
    while (!ownProfile.get()) await pause(50);
    for (;;) {
      sendAgain();
      const burst = Math.ceil(Math.random() * LONGEST_BURST);
      for (let at = 0; at < burst && memory.written < count; at++) {
        if (rowsThat("open").length >= MOST_UNDER_WAY) break;
        if (send(`${name} ${memory.written + 1}`).length === 0) break;
        memory.written += 1;
        remember();
      }
      await pause(Math.random() * LONGEST_PAUSE_MS);
    }
  };

  void writeAll();

  return {
    /** How much is written; whether all of it has arrived. */
    progress: () => ({ written: memory.written, isDone: isDone() }),
    /** Everything that the chat shows, from its first message on. */
    async read() {
      while (!(await loader.syncNewMessages())) await pause(100);
      while (list.get()?.hasOlder) if (!(await loader.loadOlderMessages())) await pause(100);
      const { again, doubled, vanished } = memory;
      return { texts: rows().map(({ content }) => content!), again, doubled, vanished };
    },
  };
}

declare global {
  var writer: ReturnType<typeof write>;
}
