import type { Point } from "@/platform/point";
import type { Action, ScheduledMessage } from "@/server/api/records";

interface NotAboutRow {
  key?: never;
}

interface AboutSeveral {
  key?: never;
  keys: readonly string[];
}

/** What one does with messages. */
export type ActionOverlay =
  /** At the pointer; without a point around the lifted message. */
  | { kind: "message-menu"; key: string; at?: Point }
  | { kind: "reactions"; key: string }
  /** Something to do to who wrote it. */
  | { kind: "action"; key: string }
  | { kind: "select-text"; key: string }
  | { kind: "viewers"; key: string }
  /** A picture among the others of the chat; `url` is where the page has it. */
  | { kind: "pictures"; key: string; url?: string }
  /** Under its button in the header. */
  | (NotAboutRow & { kind: "chat-menu"; at: Point })
  /** `isAlone`: without the rest of its album. */
  | (AboutSeveral & ({ kind: "forward"; isAlone?: boolean } | { kind: "delete-question" }));

/** What one writes with. */
export type ComposerOverlay = NotAboutRow &
  (
    | { kind: "photo-editor"; attachmentId: string }
    /** The user's drawings, or a new one at once. */
    | { kind: "graffiti"; draw: boolean }
    | { kind: "my-music" }
    | { kind: "send-options"; refocus: boolean }
    /** At whom in the group. */
    | { kind: "action-target"; action: Action }
  );

export type SecretOverlay = NotAboutRow &
  (
    | { kind: "create-secret-chat" }
    /** For the two to compare. */
    | { kind: "encryption-key" }
  );

export type SheetOverlay =
  | (NotAboutRow &
      (
        | { kind: "group-settings" }
        | { kind: "add-people" }
        /** Of the peer, or of anybody named in the chat. */
        | { kind: "profile"; userId: string }
        | { kind: "search" }
        | { kind: "media" }
        | { kind: "wallpaper" }
        | { kind: "translation" }
        | { kind: "location" }
        /** When the written text is to go out. */
        | { kind: "schedule"; silent?: boolean }
        | { kind: "scheduled" }
        | { kind: "reschedule"; message: ScheduledMessage }
      ))
  | { kind: "report"; key: string };

/**
 * Something that lies over the chat; at most one of a kind. One about messages names their `key` or `keys`, and closes
 * when they are gone. The parts that show a group of overlays stand in the folder of its name.
 */
export type Overlay = ActionOverlay | ComposerOverlay | SecretOverlay | SheetOverlay;
