import type { WindowState } from "@/components/conversation/window";
import { appLog } from "@/platform/log";
import { compressImage } from "@/platform/pictures";
import type { Attachment } from "@/stores/conversation";

type Mode = Attachment["mode"];

const MODES: ReadonlyArray<[type: string, mode: Mode]> = [
  ["image/", "photo"],
  ["video/", "video"],
  ["audio/", "audio"],
];

const modeOf = ({ type }: File): Mode => MODES.find(([prefix]) => type.startsWith(prefix))?.[1] ?? "file";

const newId = (): string => `att-${Date.now()}-${Math.random().toString(36).slice(2, 7).padEnd(5, "0")}`;

async function measure(url: string): Promise<Attachment["dims"]> {
  const picture = new Image();
  picture.src = url;
  try {
    await picture.decode();
    return { w: picture.naturalWidth, h: picture.naturalHeight };
  } catch {
    return null; // a format that this browser doesn't know
  }
}

const change = (
  { composer }: WindowState,
  next: (files: readonly Attachment[]) => readonly Attachment[],
): void => composer.set((held) => ({ ...held, attachments: next(held.attachments) }));

const find = ({ composer }: WindowState, id: string): Attachment | undefined =>
  composer.get().attachments.find((entry) => entry.id === id);

export function removeAttachment(state: WindowState, id: string): void {
  const gone = find(state, id);
  change(state, (files) => files.filter((entry) => entry !== gone));
  if (gone) URL.revokeObjectURL(gone.url);
}

/** A photo after it was painted on, cropped or turned. */
export async function replaceAttachment(state: WindowState, id: string, file: File): Promise<void> {
  const url = URL.createObjectURL(file);
  const dims = await measure(url);
  const before = find(state, id);
  change(state, (files) => files.map((entry) => (entry === before ? { ...entry, file, url, dims } : entry)));
  URL.revokeObjectURL(before ? before.url : url);
}

/** Takes files into the tray, where they wait to be sent. */
export class Intake {
  /** One after another: a large photo doesn't change places with the next one. */
  #adding = Promise.resolve();
  #waiting = 0;
  #isOpen = false;

  constructor(private readonly state: WindowState) {}

  /** Until undone; what waits then is thrown away. */
  start = (): (() => void) => {
    this.#isOpen = true;
    return () => {
      this.#isOpen = false;
      for (const { id } of this.state.composer.get().attachments) removeAttachment(this.state, id);
    };
  };

  /** Without a mode each file is what its type says. */
  add = (files: readonly File[], mode?: Mode): void => {
    for (const file of files) {
      this.#waiting += 1;
      this.#adding = this.#adding.then(() => this.#addAttachment(file, mode ?? modeOf(file)));
    }
  };

  /** Photos take a moment to become small: what is sent meanwhile would go without them. */
  whenAdded(act: () => void): void {
    if (this.#waiting === 0) act();
    else void this.#adding.then(act);
  }

  async #addAttachment(picked: File, mode: Mode): Promise<void> {
    appLog.info(`attach pick ${mode} ${picked.type || "?"} ${Math.round(picked.size / 1024)}KB`);
    const file = mode === "photo" ? await compressImage(picked) : picked;
    const url = URL.createObjectURL(file);
    const dims = mode === "photo" ? await measure(url) : null;
    this.#waiting -= 1;
    if (this.#isOpen) change(this.state, (files) => [...files, { id: newId(), file, mode, url, dims }]);
    else URL.revokeObjectURL(url);
  }
}

/** What a paste brings as files. A copied piece of a page comes as text and as a picture of it: the text is meant. */
export function pastedFiles(transfer: DataTransfer | null): File[] {
  const files = [...(transfer?.files ?? [])];
  const [only] = files;
  const isPictureOfText = files.length === 1 && only?.name === "image.png" && transfer?.getData("text/plain");
  return isPictureOfText ? [] : files;
}
