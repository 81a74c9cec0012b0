import { appLog } from "@/platform/log";
import { compressOnce } from "@/platform/pictures";
import { mediaUrl } from "@/server/api";
import type { Attachment } from "@/stores/conversation";

export type FileMode = Attachment["mode"];

/** Where the files wait. */
export interface Tray {
  get(): readonly Attachment[];
  set(change: (files: readonly Attachment[]) => readonly Attachment[]): void;
}

/** For a chooser: phones know some sounds by their ending only. */
export const SOUNDS = "audio/*,.mp3,.m4a,.aac,.ogg,.oga,.opus,.wav,.flac";

const MODES: ReadonlyArray<[type: string, mode: FileMode]> = [
  ["image/", "photo"],
  ["video/", "video"],
  ["audio/", "audio"],
];

const modeOf = ({ type }: File): FileMode => MODES.find(([prefix]) => type.startsWith(prefix))?.[1] ?? "file";

const newId = (): string => `att-${Date.now()}-${Math.random().toString(36).slice(2, 7).padEnd(5, "0")}`;

async function loadImageSize(url: string): Promise<Attachment["dims"]> {
  const picture = new Image();
  picture.src = url;
  try {
    await picture.decode();
    return { w: picture.naturalWidth, h: picture.naturalHeight };
  } catch {
    return null; // a format that this browser doesn't know
  }
}

const find = (tray: Tray, id: string): Attachment | undefined => tray.get().find((entry) => entry.id === id);

export function removeAttachment(tray: Tray, id: string): void {
  const gone = find(tray, id);
  tray.set((files) => files.filter((entry) => entry !== gone));
  if (gone) URL.revokeObjectURL(gone.url);
}

/**
 * Replaces a photo by its shrunk or edited version, before its size is known: what was painted over must not be sent.
 */
export async function replaceEditedPhoto(tray: Tray, id: string, file: File): Promise<void> {
  const before = find(tray, id);
  if (!before) return;
  const change = (fields: Partial<Attachment>) =>
    tray.set((files) => files.map((entry) => (entry.id === id ? { ...entry, ...fields } : entry)));
  const url = URL.createObjectURL(file);
  change({ file, url, dims: null, isRaw: false });
  URL.revokeObjectURL(before.url);
  const dims = await loadImageSize(url);
  if (find(tray, id)?.url === url) change({ dims });
}

/** Takes files into the tray, where they wait to be sent. */
export class Intake {
  /** One after another: photos need much memory while they are read. */
  #shrinking = Promise.resolve();

  constructor(private readonly tray: Tray) {}

  /** Without a mode each file is what its type says. */
  add = (files: readonly File[], mode?: FileMode): void => {
    for (const file of files) this.#addAttachment(file, mode ?? modeOf(file));
  };

  /** Hands over all files without waiting: photos that aren't shrunk yet are shrunk while they are sent. */
  takeAll = (): readonly Attachment[] => {
    const files = this.tray.get();
    this.tray.set(() => []);
    return files;
  };

  /** Puts back what an earlier page has left. */
  putBack = (left: ReadonlyArray<Omit<Attachment, "url">>): void => {
    const files = left.map((entry): Attachment => {
      const { file, remote } = entry;
      return { ...entry, url: remote?.file_url ? mediaUrl(remote.file_url) : URL.createObjectURL(file) };
    });
    this.tray.set((held) => [...files, ...held]);
  };

  #addAttachment(file: File, mode: FileMode): void {
    appLog.info(`attach pick ${mode} ${file.type || "?"} ${Math.round(file.size / 1024)}KB`);
    const entry: Attachment = { id: newId(), file, mode, url: URL.createObjectURL(file), dims: null };
    const isRaw = mode === "photo";
    this.tray.set((files) => [...files, isRaw ? { ...entry, isRaw } : entry]);
    if (isRaw) this.#shrinking = this.#shrinking.then(() => this.#shrink(entry));
  }

  async #shrink({ id, file }: Attachment): Promise<void> {
    // sent, taken out or painted on meanwhile
    const isHere = () => find(this.tray, id)?.file === file;
    if (!isHere()) return;
    const small = await compressOnce(file);
    if (isHere()) await replaceEditedPhoto(this.tray, id, small);
  }

  /** A drawing that lies on the server already. */
  addGraffitiAttachment = async (fileUrl: string, name: string): Promise<void> => {
    const url = mediaUrl(fileUrl);
    const dims = await loadImageSize(url);
    const remote = { file_url: fileUrl, file_name: name, file_size: 0, width: dims?.w, height: dims?.h };
    const file = new File([], name, { type: "image/png" });
    this.tray.set((files) => [...files, { id: newId(), file, mode: "photo", url, dims, remote }]);
  };
}

/** What a paste brings as files. A copied piece of a page comes as text and as a picture of it: the text is meant. */
export function pastedFiles(transfer: DataTransfer | null): File[] {
  const files = [...(transfer?.files ?? [])];
  const [only] = files;
  const isPictureOfText = files.length === 1 && only?.name === "image.png" && transfer?.getData("text/plain");
  return isPictureOfText ? [] : files;
}
