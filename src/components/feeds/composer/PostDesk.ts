import { Intake, type Tray } from "@/components/media/tray";
import { after, Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { takeSharedPayload } from "@/platform/share";
import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { type Feed, type PostDraft, publisher } from "@/stores/feeds";
import { pollFault, readOptions } from "./polls";

/** What is being written. */
export interface Written {
  text: string;
  files: PostDraft["files"];
  sound: NonNullable<PostDraft["sound"]> | null;
  /** Of a poll, as typed; its question is the text. null while none is written. */
  options: readonly string[] | null;
}

const NOTHING: Written = { text: "", files: [], sound: null, options: null };

/** Choices that hold for the next posts, too. */
const MARKS = { isAnonymous: "velk:poll-anon", isWallSafe: "velk:wall-safe" };
export type Mark = keyof typeof MARKS;

/** The posts show first. */
const SHOW_END_MS = 60;

const joinTexts = (...texts: Array<string | null>): string => texts.filter(Boolean).join("\n");

/** Where one writes posts for one feed, whichever form it takes on the screen. */
export class PostDesk {
  readonly written = createStore(NOTHING);
  readonly marks = createStore<Readonly<Record<Mark, boolean>>>({
    isAnonymous: readStored(MARKS.isAnonymous) !== "0",
    isWallSafe: readStored(MARKS.isWallSafe) === "1",
  });
  /** The sheet in which one writes for the Wall. */
  readonly isSheetOpen = createStore(false);
  readonly publication;
  readonly tray: Tray = {
    get: () => this.written.get().files,
    set: (change) => this.written.set((held) => ({ ...held, files: change(held.files) })),
  };
  readonly intake = new Intake(this.tray);

  constructor(
    readonly feed: Feed,
    private readonly showEnd: () => void,
  ) {
    this.publication = publisher.publicationOf(feed);
  }

  write = (fields: Partial<Written>): void => this.written.set((held) => ({ ...held, ...fields }));

  mark = (mark: Mark, isSet: boolean): void => {
    this.marks.set((held) => ({ ...held, [mark]: isSet }));
    writeStored(MARKS[mark], isSet ? "1" : "0", "device");
  };

  /** While people look at the feed: takes what another app shared, and what couldn't be published. */
  attend = (): (() => void) => {
    const cleanup = new Cleanup();
    cleanup.add(on("velk:share-pending", this.#applySharedPayload));
    cleanup.add(this.publication.subscribe(this.#takeReturned));
    this.#takeReturned();
    // once the screen stands: it opens a sheet
    cleanup.add(after(0, this.#applySharedPayload));
    return () => cleanup.run();
  };

  /** A poll goes without files. */
  mayAttach = (): boolean => this.written.get().options === null;

  addPostFiles: Intake["add"] = (files, mode) => {
    if (this.mayAttach()) this.intake.add(files, mode);
  };

  publishPost = (): void => this.intake.whenAdded(() => void this.#publishNow());

  async #publishNow(): Promise<void> {
    const { text, files, options, sound } = this.written.get();
    const { isAnonymous, isWallSafe } = this.marks.get();
    const question = text.trim();
    if (this.publication.get().running > 0) return;
    if (!question && !options && files.length === 0 && !sound) return;
    const poll = options && { options: readOptions(options), anonymous: isAnonymous };
    const fault = poll && pollFault(question, poll.options);
    if (fault) {
      toast.error(translate(fault));
      return;
    }
    // shared files may have come while a poll was written: they wait for the next post
    this.written.set({ ...NOTHING, files: poll ? files : [] });
    this.showEndSoon();
    const draft = { text: question, files: poll ? [] : files, sound, poll, wallSafe: isWallSafe };
    if (await publisher.publish(this.feed, draft)) this.isSheetOpen.set(false);
  }

  showEndSoon = (): void => void after(SHOW_END_MS, this.showEnd);

  /** Before whatever was typed since. */
  #takeReturned = (): void => {
    const draft = publisher.takeReturned(this.feed);
    if (!draft) return;
    this.written.set((held) => ({
      text: joinTexts(draft.text, held.text),
      files: [...draft.files, ...held.files],
      sound: draft.sound ?? held.sound,
      options: draft.poll?.options ?? held.options,
    }));
  };

  /** Below what was being written already. */
  #applySharedPayload = (): void => {
    const { isWall, chatId } = this.feed;
    const payload = takeSharedPayload(isWall ? "wall" : chatId);
    if (!payload) return;
    this.write({ text: joinTexts(this.written.get().text, payload.text) });
    this.intake.add(payload.files);
    if (isWall) this.isSheetOpen.set(true);
  };
}
