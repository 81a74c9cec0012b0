/*
 * Draws the menu of a post and carries out what is chosen. `entriesFor` decides which entries
 * appear, in what order and with what words; `DEEDS` adds an icon and an action to each id, and
 * `iconOf` replaces the icon where needed. A press closes the menu and then runs the action with
 * the feed's state and the post. Reporting, banning and editing only open another overlay, while
 * the others act at once.
 */
import {
  Ban,
  BellOff,
  BellRing,
  Copy,
  Download,
  Eye,
  EyeOff,
  Flag,
  Languages,
  type LucideIcon,
  Pencil,
  ShieldCheck,
  Trash2,
  UserX,
} from "lucide-react";
import { saveMedia, videoFileOf } from "@/components/conversation/actions";
import { copyWords } from "@/components/conversation/row";
import type { PostRow } from "@/components/feeds/card";
import { classes, Dialog, DialogContent, DialogTitle } from "@/components/kit";
import { currentLanguage, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { wallState } from "@/stores/chats";
import { useOwnId } from "@/stores/conversation";
import { albumOf, deletePostWithUndo } from "../actions";
import { hideWallAuthor, isNotifyMuted, moderateWallPost, toggleWallAuthorNotify } from "../moderation";
import type { FeedState } from "../state";
import { type EntryId, entriesFor } from "./entries";

/**
 * The menu offers this only if `videoFileOf` finds a file; without one nothing happens.
 */
function saveVideo(post: PostRow): void {
  const file = videoFileOf(post);
  if (file) void saveMedia(file.raw, file.name);
}

interface Deed {
  icon: LucideIcon;
  /**
   * The menu ignores the result, so a deed may return a promise, but it has to deal with its own
   * failures.
   */
  act: (state: FeedState, post: PostRow) => unknown;
  isDangerous?: boolean;
}

/**
 * As a `Record` over `EntryId` this doesn't compile until a new id has its deed. The order here
 * has no effect, since the menu follows `entriesFor`.
 */
const DEEDS: Record<EntryId, Deed> = {
  copy: { icon: Copy, act: (_, post) => copyWords(post.content) },
  saveVideo: { icon: Download, act: (_, post) => saveVideo(post) },
  translate: {
    icon: Languages,
    act: ({ translations }, { _key }) => translations.toggleTranslationShown(_key),
  },
  report: { icon: Flag, act: (state, { _key: key }) => state.open({ kind: "report", key }) },
  hideAuthor: { icon: UserX, act: ({ feed }, post) => hideWallAuthor(feed, post) },
  notify: { icon: BellOff, act: (_, post) => toggleWallAuthorNotify(post) },
  hide: {
    icon: EyeOff,
    // The whole album gets the opposite of what this one post has: if it is hidden, all become
    // visible. Posts of an album that differed before are alike afterwards.
    act: (state, { _key, wall_hidden }) =>
      moderateWallPost(state.feed, albumOf(state, _key), { wall_hidden: !wall_hidden }),
  },
  safe: {
    icon: ShieldCheck,
    // Passes only this field: `moderateWallPost` takes a missing `wall_hidden` as the sign that
    // the mark is meant.
    act: (state, { _key, wall_safe }) =>
      moderateWallPost(state.feed, albumOf(state, _key), { wall_safe: !wall_safe }),
  },
  ban: { icon: Ban, act: (state, { _key: key }) => state.open({ kind: "ban", key }), isDangerous: true },
  edit: { icon: Pencil, act: (state, { _key: key }) => state.open({ kind: "edit", key }) },
  remove: { icon: Trash2, act: (state, { _key }) => deletePostWithUndo(state, _key), isDangerous: true },
};

/** Entries that take an earlier choice back have another icon. */
const iconOf = (id: EntryId, { icon }: Deed, post: PostRow): LucideIcon => {
  // These conditions have to match those that choose the labels in `entriesFor`, or icon and words
  // would contradict each other.
  if (id === "hide" && post.wall_hidden) return Eye;
  // Reads the store directly because this is no hook; `PostMenu` subscribes to `wallState` and so
  // draws the icon anew when it changes.
  if (id === "notify" && isNotifyMuted(wallState.get(), post)) return BellRing;
  return icon;
};

/** What one may do with a post on the Wall. */
export function PostMenu({ state, post, onClose }: { state: FeedState; post: PostRow; onClose: () => void }) {
  const t = useT();
  const ownId = useOwnId();
  const wall = useStore(wallState);
  const translation = post.translations?.[currentLanguage()];
  // A translation that equals the text counts as none. Null makes the entry offer to translate;
  // true or false makes it switch between original and translation.
  const isTranslated =
    translation && translation !== post.content
      ? state.translations.translationView(post)?.isShown === true
      : null;
  // The time is taken at each render, so whether editing is still offered is judged when the menu
  // is drawn, not when the entry is pressed.
  const entries = entriesFor({ post, ownId, wall, isTranslated, now: Date.now() });
  // Fills `{name}` in the labels. Where the name comes last and is missing, `trim` below takes off
  // the space left over.
  const name = post.sender?.username ?? "";
  const row = "press flex min-h-12 w-full items-center gap-4 rounded-input px-3 py-1.5 text-left text-body";
  // The menu is mounted only while it is open, so `open` is constant and a change of it means
  // closing.
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent withClose={false} className="gap-0 p-2 wide:p-2">
        <DialogTitle className="sr-only">{t("Действия")}</DialogTitle>
        {entries.map(({ id, label }) => {
          const deed = DEEDS[id];
          const Icon = iconOf(id, deed, post);
          return (
            <button
              key={id}
              type="button"
              onClick={() => {
                // Closes before the deed runs, since a deed may open another overlay or remove the
                // very post this menu belongs to.
                onClose();
                void deed.act(state, post);
              }}
              className={classes(row, "hover:bg-surface-3", deed.isDangerous && "text-destructive")}
            >
              <Icon size={20} aria-hidden className="shrink-0 opacity-80" />
              <span className="min-w-0">{t(label, { name }).trim()}</span>
            </button>
          );
        })}
        <button
          type="button"
          onClick={onClose}
          className={classes(row, "justify-center text-muted-foreground hover:bg-surface-3")}
        >
          {t("Отмена")}
        </button>
      </DialogContent>
    </Dialog>
  );
}
