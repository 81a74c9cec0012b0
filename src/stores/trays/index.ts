/**
 * Files that people chose or record for a message, a post or a comment and haven't sent yet. They last as long as the
 * words beside them: the next page puts them back where they lay.
 */
import { newUuid } from "@/platform/ids";
import type { Readable, Store } from "@/platform/store";
import { createHeld, type Letter } from "@/stores/outgoing";

/** A file with what is known of it; all of that can be cloned. */
interface Chosen {
  file: File;
  /** Its address on this device, which dies with the page. */
  url?: string;
}

interface TrayBody {
  /** The file's position in the tray. Needed since an edited photo is stored anew, and would come last. */
  place: number;
  /** ms since the epoch. */
  chosenAt: number;
}

/** Files are removed after this time: the tray of a deleted chat never opens again, and would keep them for good. */
const LONGEST_WAIT_MS = 30 * 24 * 3600 * 1000;

/** The stored files' ids. By file: an edited photo is another file. */
const ids = new WeakMap<File, string>();
/** Files that earlier pages left, by the chat or post that they were chosen for. */
const left = new Map<string, readonly Chosen[]>();
const takers = new Map<string, (files: readonly never[]) => void>();

function unpack({ id, files: [file], body: { chosenAt: _, place: __, ...known } }: Letter<TrayBody>): Chosen {
  ids.set(file!, id);
  return { ...known, file: file! };
}

function handOver(line: string): void {
  const [files, take] = [left.get(line), takers.get(line)];
  if (!files || !take) return;
  left.delete(line);
  take(files as never[]);
}

const chosen = createHeld<TrayBody>("tray", (letters) => {
  const isOld = ({ body }: Letter<TrayBody>) => body.chosenAt < Date.now() - LONGEST_WAIT_MS;
  chosen.remove(letters.filter(isOld).map(({ id }) => id));
  const wanted = letters.filter((each) => !isOld(each));
  for (const letter of wanted.sort((one, other) => one.body.place - other.body.place)) {
    left.set(letter.line, [...(left.get(letter.line) ?? []), unpack(letter)]);
  }
  for (const line of left.keys()) handOver(line);
});

/** Removes files that were sent or taken out of their tray. */
export function forgetFiles(files: readonly Chosen[]): void {
  chosen.remove(files.flatMap(({ file }) => ids.get(file) ?? []));
  for (const { file } of files) ids.delete(file);
}

/** From now on stores a tray's files. `mayStore` is false where nothing may lie on the device. */
export function keepTray<Written>(
  line: string,
  written: Readable<Written>,
  filesIn: (written: Written) => readonly Chosen[],
  mayStore = () => true,
): void {
  let before = filesIn(written.get());
  written.subscribe(() => {
    const files = filesIn(written.get());
    if (files === before) return;
    const gone = before.filter(({ file }) => !files.some((each) => each.file === file));
    const moved = [...files.entries()].filter(([place, each]) => before[place] !== each);
    before = files;
    for (const [place, { file, url: _, ...known }] of moved) {
      const held = ids.get(file);
      if (held) chosen.change(held, (body) => ({ ...body, ...known, place }));
      else {
        const id = newUuid();
        ids.set(file, id);
        const body = { ...known, place, chosenAt: Date.now() };
        chosen.hold([{ id, line, body, files: [file] }], { isKept: mayStore() });
      }
    }
    // last, so that a photo made smaller is always stored in one of its two forms
    forgetFiles(gone);
  });
}

/** Hands over the files that an earlier page left in this tray, now or once they have been read, until undone. */
export function takeLeftFiles<Entry extends Chosen>(
  line: string,
  take: (files: readonly Entry[]) => void,
): () => void {
  takers.set(line, take);
  handOver(line);
  return () => {
    if (takers.get(line) === take) takers.delete(line);
  };
}

/** The same for a tray with room for one file, which is the field `name` of `written`. */
export function keepFile<Name extends string, Written extends Record<Name, Chosen | null>>(
  line: string,
  written: Store<Written>,
  name: Name,
): void {
  const fileIn = (now: Written) => now[name];
  keepTray(line, written, (now) => [fileIn(now)].filter((file) => file !== null));
  takeLeftFiles(line, (left) => {
    const newest = fileIn(written.get());
    // set one after another: each one replaces the file before, which is removed from the device with that
    for (const file of newest ? [...left, newest] : left) written.set((held) => ({ ...held, [name]: file }));
  });
}
