/**
 * Files that people chose for a message or a post and haven't sent yet. They last as long as the words beside them:
 * the next page puts them back where they lay.
 */
import { newUuid } from "@/platform/ids";
import type { Readable } from "@/platform/store";
import { mediaUrl } from "@/server/api";
import type { Attachment } from "@/stores/conversation";
import { createHeld, type Letter } from "@/stores/outgoing";

interface TrayBody extends Omit<Attachment, "file" | "url"> {
  /** Its place among the others: a photo that was painted on is kept anew. */
  place: number;
  /** ms since the epoch. */
  chosenAt: number;
}

/** A chat that is gone is never opened again: its files would lie on the device for good. */
const LONGEST_WAIT_MS = 30 * 24 * 3600 * 1000;

/** Files that are held, by themselves: a photo that was painted on is another one. */
const ids = new WeakMap<File, string>();
/** What earlier pages have left, by the chat for which it was chosen. */
const left = new Map<string, readonly Attachment[]>();
const takers = new Map<string, (files: readonly Attachment[]) => void>();

function unpack({
  id,
  files: [file],
  body: { chosenAt: _, place: __, ...attachment },
}: Letter<TrayBody>): Attachment {
  ids.set(file!, id);
  const { remote } = attachment;
  return {
    ...attachment,
    file: file!,
    url: remote?.file_url ? mediaUrl(remote.file_url) : URL.createObjectURL(file!),
  };
}

function handOver(chatId: string): void {
  const [files, take] = [left.get(chatId), takers.get(chatId)];
  if (!files || !take) return;
  left.delete(chatId);
  take(files);
}

const chosen = createHeld<TrayBody>("tray", (letters) => {
  const isOld = ({ body }: Letter<TrayBody>) => body.chosenAt < Date.now() - LONGEST_WAIT_MS;
  chosen.remove(letters.filter(isOld).map(({ id }) => id));
  const wanted = letters.filter((each) => !isOld(each));
  for (const letter of wanted.sort((one, other) => one.body.place - other.body.place)) {
    left.set(letter.line, [...(left.get(letter.line) ?? []), unpack(letter)]);
  }
  for (const chatId of left.keys()) handOver(chatId);
});

/** Keeps what lies in a chat's tray from now on. `mayStore` is false where nothing may lie on the device. */
export function keepTray<Written>(
  chatId: string,
  written: Readable<Written>,
  filesIn: (written: Written) => readonly Attachment[],
  mayStore = () => true,
): void {
  let before = filesIn(written.get());
  written.subscribe(() => {
    const files = filesIn(written.get());
    if (files === before) return;
    const gone = before.filter(({ file }) => !files.some((each) => each.file === file));
    const moved = [...files.entries()].filter(([place, each]) => before[place] !== each);
    before = files;
    chosen.remove(gone.flatMap(({ file }) => ids.get(file) ?? []));
    for (const { file } of gone) ids.delete(file);
    for (const [place, { file, url: _, ...attachment }] of moved) {
      const known = ids.get(file);
      if (known) chosen.change(known, (body) => ({ ...body, ...attachment, place }));
      else {
        const id = newUuid();
        ids.set(file, id);
        const body = { ...attachment, place, chosenAt: Date.now() };
        chosen.hold([{ id, line: chatId, body, files: [file] }], { isKept: mayStore() });
      }
    }
  });
}

/** Gives what an earlier page has left in a chat's tray, now or once it is read, until undone. */
export function takeLeftFiles(chatId: string, take: (files: readonly Attachment[]) => void): () => void {
  takers.set(chatId, take);
  handOver(chatId);
  return () => {
    if (takers.get(chatId) === take) takers.delete(chatId);
  };
}
