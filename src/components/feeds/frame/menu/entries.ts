/*
 * Works out what a post's menu offers from a `Situation`, into which the caller puts the time and
 * the Wall's state. `entriesFor` derives a few facts, sets up a table of id, condition and label,
 * and keeps the rows whose condition holds. The order of the rows is the order of the menu.
 */
import { videoFileOf } from "@/components/conversation/actions";
import type { PostRow } from "@/components/feeds/card";
import type { WallState } from "@/server/api/records";
import { authorOf } from "@/stores/conversation";
import { isNotifyMuted } from "../moderation";

const EDIT_MS = 24 * 3_600_000;

export type EntryId =
  | "copy"
  | "saveVideo"
  | "translate"
  | "report"
  | "hideAuthor"
  | "notify"
  | "hide"
  | "safe"
  | "ban"
  | "edit"
  | "remove";

export interface Entry {
  id: EntryId;
  /**
   * Not translated yet and may contain `{name}`; the menu fills in both.
   */
  label: string;
}

export interface Situation {
  post: PostRow;
  ownId: string;
  /**
   * While this is null nobody counts as an administrator, but notifications and editing are still
   * offered, as only an explicit `notify: false` or a ban takes them away.
   */
  wall: WallState | null;
  /** null without a translation, else whether the translation is shown. */
  isTranslated: boolean | null;
  /**
   * Milliseconds since the epoch, to be comparable with `Date.parse`.
   */
  now: number;
}

/** What the reader may do with a post on the Wall, in the menu's order. */
export function entriesFor({ post, ownId, wall, isTranslated, now }: Situation): Entry[] {
  const isOwn = authorOf(post) === ownId;
  const isAdmin = wall?.is_admin === true;
  const hasText = Boolean(post.content?.trim());
  // The comparison is strict, so a post exactly 24 hours old can't be edited any more. A date that
  // can't be parsed gives NaN, which makes this false as well.
  const isYoung = now - Date.parse(post.created_at) < EDIT_MS;
  // An administrator's own post can be hidden and marked, but `ban` also demands `!isOwn`.
  const entries: Array<[EntryId, boolean, string]> = [
    ["copy", hasText, "Копировать текст"],
    ["saveVideo", videoFileOf(post) !== null, "Скачать видео"],
    [
      "translate",
      hasText,
      isTranslated === null ? "Перевести" : isTranslated ? "Показать оригинал" : "Показать перевод",
    ],
    ["report", !isOwn, "Пожаловаться на пост"],
    ["hideAuthor", !isOwn, "Скрыть автора {name}"],
    [
      "notify",
      !isOwn && wall?.notify !== false,
      isNotifyMuted(wall, post) ? "Уведомлять о постах {name}" : "Не уведомлять о постах {name}",
    ],
    ["hide", isAdmin, post.wall_hidden ? "Показать пост всем" : "Скрыть пост (админ)"],
    ["safe", isAdmin, post.wall_safe ? "Снять отметку «4+»" : "Отметить как «4+»"],
    ["ban", isAdmin && !isOwn, "Запретить {name} писать…"],
    ["edit", isOwn && !post.poll && isYoung && !wall?.ban, "Изменить"],
    ["remove", isAdmin || isOwn, "Удалить пост"],
  ];
  return entries.flatMap(([id, isOffered, label]) => (isOffered ? [{ id, label }] : []));
}
