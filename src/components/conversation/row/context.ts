import { createContext } from "react";
import type { RowMarks } from "@/components/conversation/state";
import type { Point } from "@/platform/point";
import type { Store } from "@/platform/store";
import type { ChatKind, ReactionPick } from "@/server/api/records";

/** One button under a bot's message. */
export interface BotButton {
  text: string;
  data?: string;
  web_app?: { url: string };
}

/** Where a row stands among its neighbours. */
export interface RunPlace {
  newDay: boolean;
  /** Of the rows that one person wrote in a row on one day. */
  firstOfRun: boolean;
  lastOfRun: boolean;
  /** Forwarded together with the one before. */
  forwardRun: boolean;
  /** The first unread message. */
  unreadMark: boolean;
}

/** The same objects while they say the same: the row is drawn anew only when they change. */
export interface MessageRowProps {
  chatId: string;
  /** One message, or an album in order. */
  keys: readonly string[];
  place: RunPlace;
}

/** What can be done with a row; the same functions for as long as the window stands. */
export interface RowActions {
  /** At a point: a popup. Without one: over the lifted bubble. */
  openMenu(key: string, at?: Point): void;
  reply(key: string, quote?: string): void;
  /** Without a reaction: the user's quick one. */
  react(key: string, reaction?: ReactionPick): void;
  jumpTo(messageId: string): void;
  openMedia(key: string, url: string): void;
  /** A voice message, or a sound file. */
  play(key: string, fromSeconds?: number): void;
  press(key: string, button: BotButton): void;
  /** Adds the row to the selection, or takes it out. */
  select(key: string): void;
  openProfile(userId: string): void;
  /** Of a text that has a translation; "t:" before the key means the transcript of a voice message. */
  toggleTranslation(key: string): void;
  transcribe(key: string): void;
  playSound(key: string): void;
  addToPlaylist(keys: readonly string[]): void;
  openOrigin(key: string): void;
}

interface RowSurroundings {
  actions: RowActions;
  marks: Store<RowMarks>;
  ownId: string;
  kind: ChatKind;
  /** The soft look on a narrow screen. */
  isSoft: boolean;
  /** In a secret chat: its key is on this device, so what is still sealed will open. */
  hasKey?: boolean;
}

/** Filled by the window around its feed; a row is never drawn without it. */
export const RowContext = createContext<RowSurroundings>(null as unknown as RowSurroundings);
