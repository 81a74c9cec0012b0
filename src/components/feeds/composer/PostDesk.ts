import { Intake, type Tray } from "@/components/media/tray";
import { after, Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { takeSharedPayload } from "@/platform/share";
import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { type Feed, joinTexts, publisher, type Written, writtenFor } from "@/stores/feeds";
import { takeLeftFiles } from "@/stores/trays";
import { pollFault, readOptions } from "./polls";

/** Choices that are remembered for the next posts. */
const MARKS = { isAnonymous: "velk:poll-anon", isWallSafe: "velk:wall-safe" };
export type Mark = keyof typeof MARKS;

/** By then the new post is drawn, so the feed can scroll to it. */
const SHOW_END_MS = 60;

/** Where one writes posts for one feed, whichever form it takes on the screen. */
export class PostDesk {
  readonly written;
  readonly marks = createStore<Readonly<Record<Mark, boolean>>>({
    isAnonymous: readStored(MARKS.isAnonymous) !== "0",
    isWallSafe: readStored(MARKS.isWallSafe) === "1",
  });
  /** The sheet in which one writes for the Wall. */
  readonly isSheetOpen = createStore(false);
  readonly tray: Tray = {
    get: () => this.written.get().files,
    set: (change) => this.written.set((held) => ({ ...held, files: change(held.files) })),
  };
  readonly intake = new Intake(this.tray);
  #showEnd = () => {};

  constructor(readonly feed: Feed) {
    this.written = writtenFor(feed.chatId);
    takeLeftFiles(feed.chatId, this.intake.putBack);
  }

  write = (fields: Partial<Written>): void => this.written.set((held) => ({ ...held, ...fields }));

  mark = (mark: Mark, isSet: boolean): void => {
    this.marks.set((held) => ({ ...held, [mark]: isSet }));
    writeStored(MARKS[mark], isSet ? "1" : "0", "device");
  };

  /** While people look at the feed: takes what another app shared. */
  attend = (showEnd: () => void): (() => void) => {
    this.#showEnd = showEnd;
    const cleanup = new Cleanup();
    cleanup.add(on("velk:share-pending", this.#applySharedPayload));
    cleanup.add(publisher.watchReturns(this.feed, this.#openSheet));
    // after the screen is mounted, since it may open a sheet
    cleanup.add(after(0, this.#applySharedPayload));
    return () => cleanup.run();
  };

  /** A poll can't have files. */
  mayAttach = (): boolean => this.written.get().options === null;

  addPostFiles: Intake["add"] = (files, mode) => {
    if (this.mayAttach()) this.intake.add(files, mode);
  };

  publishPost = (): void => {
    const { text, options, sound, files: chosen } = this.written.get();
    const { isAnonymous, isWallSafe } = this.marks.get();
    const question = text.trim();
    const poll = options && { options: readOptions(options), anonymous: isAnonymous };
    const fault = poll && pollFault(question, poll.options);
    if (fault) {
      toast.error(translate(fault));
      return;
    }
    if (!question && !poll && !sound && chosen.length === 0) return;
    // shared files may have come while a poll was written: they wait for the next post
    const files = poll ? [] : this.intake.takeAll();
    this.write({ text: "", options: null, sound: null });
    publisher.publish(this.feed, { text: question, files, sound, poll, wallSafe: isWallSafe });
    this.isSheetOpen.set(false);
    this.showEndSoon();
  };

  showEndSoon = (): void => void after(SHOW_END_MS, () => this.#showEnd());

  /** Adds the text below what was being written already. */
  addText = (text: string): void => this.write({ text: joinTexts(this.written.get().text, text) });

  #openSheet = (): void => this.isSheetOpen.set(this.feed.isWall);

  #applySharedPayload = (): void => {
    const { isWall, chatId } = this.feed;
    const payload = takeSharedPayload(isWall ? "wall" : chatId);
    if (!payload) return;
    if (payload.text) this.addText(payload.text);
    this.intake.add(payload.files);
    this.#openSheet();
  };
}

const desks = new Map<string, PostDesk>();

/** Outlives the screen: a half-written post is still there when one comes back. */
export function deskOf(feed: Feed): PostDesk {
  const desk = desks.get(feed.chatId) ?? new PostDesk(feed);
  desks.set(feed.chatId, desk);
  return desk;
}
