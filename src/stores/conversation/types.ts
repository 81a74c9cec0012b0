import type { GeoPoint } from "@/platform/geo";
import type { Readable } from "@/platform/store";
import type { MessageToSend } from "@/server/api";
import type {
  Action,
  Chat,
  ChatKind,
  EffectKind,
  Message,
  MessageSender,
  ReadReceipt,
  Sticker,
  TextEntity,
  Track,
  UploadResult,
} from "@/server/api/records";
import type { SecretMediaMeta } from "@/server/secret";
import type { RowsByKey } from "./rows-by-key";

/** How far an own message got; a row that the server has is without one. */
export type Delivery =
  /** A text, sticker, place, action or track. */
  | { state: "sending" }
  /** A file or recording. */
  | { state: "queued" | "uploading" | "processing"; percent: number }
  | { state: "failed"; cancelled: boolean };

/** A file in the composer's tray. */
export interface Attachment {
  id: string;
  file: File;
  mode: "photo" | "video" | "audio" | "file";
  /** A local address of the file. */
  url: string;
  dims: { w: number; h: number } | null;
  /** A photo as it was picked: it is made small on its way. */
  isRaw?: boolean;
  /** It lies on the server already, and `file` is only its name. */
  remote?: UploadResult;
}

export interface Recording {
  file: File;
  kind: "audio" | "video";
  seconds: number;
  mirror: boolean;
  flip: boolean;
}

/** What we read out of a sealed message; drawn over the record, and never overwritten by one. */
export interface OpenedMessage {
  /** The sealed text that it was read from. */
  cipher: string;
  state: "loading" | "ready" | "error";
  /** A file that isn't here yet: what is said of it meanwhile. */
  media?: Pick<SecretMediaMeta, "th" | "name" | "size">;
  fields: Partial<Message>;
}

/** A message as the client holds it: the server's fields as they came, and beside them our own. */
export interface Row extends Message {
  /** Names the row for as long as it stands: of an own message the `client_id`, else the id. */
  _key: string;
  delivery?: Delivery;
  /** Size of a picture that was sent from here. */
  _dims?: { w: number; h: number };
  /** What a retry sends. */
  source?: Attachment | Recording;
  opened?: OpenedMessage;
}

/** What is held of a chat's history, without a gap. */
export interface RowList {
  /** Keys by time; what is still under way stands last, and not at all while there are newer messages. */
  order: readonly string[];
  /** `rowsIn` lists them all. */
  byKey: Omit<RowsByKey, "set">;
  /** The server has older messages, or newer ones: after a jump. */
  hasOlder: boolean;
  hasNewer: boolean;
}

/** Messages from the server. Where they come from decides what they may change. */
export type Page =
  /** Take the place of everything that the server sent before; but not of what is younger than the answer. */
  | {
      from: "newest" | "jump";
      messages: readonly Message[];
      hasOlder: boolean;
      hasNewer: boolean;
      /** The server's time of the answer. */
      asOf?: string;
    }
  /** Continue the list at one end. */
  | { from: "older" | "newer"; messages: readonly Message[]; hasMore: boolean }
  /** What changed since the last one: adds nothing behind a gap. */
  | { from: "sync"; messages: readonly Message[]; deleted: readonly string[] }
  /** The moment a message arrives: adds it, but knows nothing better of one that is held. */
  | { from: "live"; messages: readonly Message[] };

/** One chat's messages. Outlives every window that shows them. */
export interface Conversation {
  readonly chatId: string;
  /** null until it is known: then nothing is sent, and nothing stored. */
  readonly kind: Readable<ChatKind | null>;
  /** The chat as the server last described it alone: with what is pinned. */
  readonly record: Readable<Chat | null>;
  /** null until something is known. */
  readonly list: Readable<RowList | null>;
  /** Rows that the user deleted, while it can be undone and until the server has agreed. */
  readonly hidden: Readable<ReadonlySet<string>>;
  /** Rows that others deleted: they stay in the list for as long as their effect takes. */
  readonly leaving: Readable<ReadonlySet<string>>;

  describe(record: Chat): void;
  take(page: Page): void;
  /** Shows own messages before the server has them. */
  add(copies: readonly Row[]): void;
  /**
   * A copy is handed to the server: from then on an own message that says the same may be it. `since` is the server's
   * time of its first try; `sign` says how a sealed one is known.
   */
  begin(key: string, options?: { since?: string; sign?: string }): void;
  /** The server has answered the sending of a copy. */
  settle(key: string, answer: Message): void;
  /** Somebody has read what there was at that time. */
  read(receipt: ReadReceipt): void;
  /** A row that is gone stays gone. */
  change(keys: string | readonly string[], change: (row: Row) => Row): void;
  /** Everybody's names and pictures of today. */
  refreshAuthors(authors: readonly MessageSender[]): void;
  /** Nobody looks at older messages: of a long history only the newest stay, and whoever scrolls back asks again. */
  letGo(): void;
  hide(keys: readonly string[], isHidden?: boolean): void;
  remove(keys: readonly string[]): void;

  /** The row that holds a message. */
  keyOf(messageId: string): string | null;
  /**
   * One answers or changes it: it stays known while the list shows another part of the history. `standIn` takes the place
   * of a row that wasn't loaded yet.
   */
  remember(key: string, standIn?: Row): void;
  /** A row of the list, or a remembered one. */
  rowOf(key: string): Row | undefined;
  /** The server's id of a row, once there is one; null when the message failed or was taken back. */
  serverId(key: string): Promise<string | null>;
  /** Keeps it in memory until undone. */
  hold(): () => void;
}

/** What can be sent; one function for each kind stands in `sending/`. */
export type Content =
  | {
      text: string;
      entities: readonly TextEntity[];
      files: readonly Attachment[];
      sound?: NonNullable<Message["sound"]>;
    }
  | { sticker: Pick<Sticker, "id" | "file_url"> & Partial<Pick<Sticker, "emoji">> }
  | { place: GeoPoint }
  | { recording: Recording }
  | { action: Partial<Action> & Pick<Action, "emoji" | "verb"> & { id: string }; targetId?: string }
  | {
      track: Pick<Track, "id" | "file_url" | "title"> & Partial<Pick<Track, "artist">>;
      text: string;
      entities?: readonly TextEntity[];
    };

export interface Outgoing {
  content: Content;
  /** A key: what is answered may itself be under way. */
  replyTo?: { key: string; quote?: string };
  effect?: EffectKind;
  silent?: boolean;
  /** Stands there as not sent until its author says so: a call broke it off. */
  isHeld?: boolean;
  /** What only posts have. */
  post?: Pick<MessageToSend, "poll" | "wall_safe">;
}

export interface Outbox {
  /** The copies show at once; gives their keys, none when it can't be sent. */
  send(chatId: string, message: Outgoing): readonly string[];
  /** Of failed rows. */
  retry(chatId: string, keys: readonly string[]): void;
  /** Stops what is on its way, also what still waits for its turn. */
  cancel(chatId: string, keys: readonly string[]): void;
  /** Keeps them here until undone: somebody may be about to delete them. */
  pause(chatId: string, keys: readonly string[]): () => void;
  /** Other words for a message that the server may not have yet; false when it has it. */
  change(chatId: string, key: string, words: { text: string; entities: readonly TextEntity[] }): boolean;
  /** For good: what has arrived meanwhile is taken back from the server. */
  remove(chatId: string, keys: readonly string[]): void;
}
