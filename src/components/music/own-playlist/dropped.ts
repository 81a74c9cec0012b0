/** Files and folders that were dropped, or chosen as a folder, in the order in which people see them. */

const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: "base" });

/** "2" goes before "10". */
export const byName = (one: string, other: string): number => collator.compare(one, other);

/** A folder chooser gives its files in the disk's order, which looks random. */
export const sortChosen = (files: readonly File[]): File[] =>
  files.toSorted((one, other) => byName(one.webkitRelativePath, other.webkitRelativePath));

const readBatch = (reader: FileSystemDirectoryReader): Promise<FileSystemEntry[]> =>
  new Promise((resolve, reject) => reader.readEntries(resolve, reject));

const readFile = (entry: FileSystemFileEntry): Promise<File> =>
  new Promise((resolve, reject) => entry.file(resolve, reject));

/** Adds to `found` what lies in the entry, however deep. */
async function walk(entry: FileSystemEntry, found: File[]): Promise<void> {
  if (entry.isFile) {
    found.push(await readFile(entry as FileSystemFileEntry));
    return;
  }
  const reader = (entry as FileSystemDirectoryEntry).createReader();
  const children: FileSystemEntry[] = [];
  for (let batch = await readBatch(reader); batch.length > 0; batch = await readBatch(reader)) {
    children.push(...batch);
  }
  for (const child of children.sort((one, other) => byName(one.name, other.name))) await walk(child, found);
}

/** Call it while the drop event is being handled: its files can't be read afterwards. */
export async function collectDroppedFiles({ items, files }: DataTransfer): Promise<File[]> {
  const entries = [...items].flatMap((item) => item.webkitGetAsEntry?.() ?? []);
  if (entries.length === 0) return [...files];
  const found: File[] = [];
  for (const entry of entries) {
    // an unreadable file ends the reading of this folder; files found before stay
    await walk(entry, found).catch(() => {});
  }
  return found;
}
