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
  /** The file or recording that a retry sends. */
  source?: Attachment | Recording;
  opened?: OpenedMessage;
}

/** What is held of a chat's history, without a gap. */
export interface RowList {
  /** Keys by time. Unsent messages come last, and are left out while the list doesn't reach the newest messages. */
  order: readonly string[];
  /** `rowsIn` lists them all. */
  byKey: Omit<RowsByKey, "set">;
  /** The server has older messages; after a jump also newer ones. */
  hasOlder: boolean;
  hasNewer: boolean;
}

/** Messages from the server. Where they come from decides what they may change. */
export type Page =
  /** Replace everything that the server sent before, except messages newer than the answer. */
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
  /** A message that has just arrived: adds it, but changes nothing of one that is held. */
  | { from: "live"; messages: readonly Message[] };

/** One chat's messages. Outlives every window that shows them. */
export interface Conversation {
  readonly chatId: string;
  /** null until it is known: then nothing is sent, and nothing stored. */
  readonly kind: Readable<ChatKind | null>;
  /** The chat's own record from the server. Only this one says what is pinned. */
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
   * A copy is handed to the server: from now on an own message that says the same may be this one. `since` is the
   * server's time of the first try; `sign` is what an encrypted message is recognised by.
   */
  begin(key: string, options?: { since?: string; sign?: string }): void;
  /** The server has answered the sending of a copy. */
  settle(key: string, answer: Message): void;
  /** Marks own messages as read that were there at the receipt's time. */
  read(receipt: ReadReceipt): void;
  /** Changes rows; does nothing for one that is gone. */
  change(keys: string | readonly string[], change: (row: Row) => Row): void;
  /** Puts current names and pictures on everybody's messages. */
  refreshAuthors(authors: readonly MessageSender[]): void;
  /** Nobody looks at older messages any more: drops them from a long history. Scrolling back loads them again. */
  letGo(): void;
  hide(keys: readonly string[], isHidden?: boolean): void;
  remove(keys: readonly string[]): void;

  /** The row that holds a message. */
  keyOf(messageId: string): string | null;
  /**
   * Keeps a message that is being answered or edited, also while the list shows another part of the history. `standIn`
   * is used for one that hasn't loaded yet.
   */
  remember(key: string, standIn?: Row): void;
  /** A row of the list, or a remembered one. */
  rowOf(key: string): Row | undefined;
  /** The server's id of a row, once there is one; null when the message failed or was taken back. */
  serverId(key: string): Promise<string | null>;
  /** Keeps the conversation in memory until undone. */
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
  /** Shown as not sent until the user sends it: a call interrupted the recording. */
  isHeld?: boolean;
  /** What only posts have. */
  post?: Pick<MessageToSend, "poll" | "wall_safe">;
}

export interface Outbox {
  /** The copies show at once; gives their keys, none when it can't be sent. */
  send(chatId: string, message: Outgoing): readonly string[];
  /** Of failed rows. */
  retry(chatId: string, keys: readonly string[]): void;
  /** Stops unsent messages, also those that still wait for their turn. */
  cancel(chatId: string, keys: readonly string[]): void;
  /** Keeps messages from going out until undone, while their deletion can still be taken back. */
  pause(chatId: string, keys: readonly string[]): () => void;
  /** Changes the text of a message that the server may not have yet; false when it has it. */
  change(chatId: string, key: string, words: { text: string; entities: readonly TextEntity[] }): boolean;
  /** Removes messages for good; one that has arrived meanwhile is deleted from the server. */
  remove(chatId: string, keys: readonly string[]): void;
}
