/*
 * Carries out what readers and administrators do to the Wall's posts and authors. The server is
 * asked first, and local state changes only once it has agreed; a failed request ends in a toast
 * and not in an exception. Answers about muting go through `acceptWall`, while posts are changed
 * or removed in the feed's own list.
 */
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Post, WallState } from "@/server/api/records";
import { acceptWall, wallState } from "@/stores/chats";
import { authorOf, type Row, rowsIn } from "@/stores/conversation";
import type { Feed } from "@/stores/feeds";

const nameOf = (post: Row): string => post.sender?.username ?? "";

/** Hides the author's posts on the Wall, for this reader only. */
export async function hideWallAuthor({ posts }: Feed, post: Row): Promise<void> {
  const author = authorOf(post);
  if (!author) return;
  try {
    acceptWall(await api.muteWallAuthor(author));
  } catch (error) {
    toastFailure(error, "Не получилось");
    return;
  }
  // Read after the request, so posts by this author that came in meanwhile are removed too.
  const rows = rowsIn(posts.list.get());
  posts.remove(rows.flatMap((row) => (authorOf(row) === author ? [row._key] : [])));
  toast.success(translate("{name} больше не показывается", { name: nameOf(post) }), {
    description: translate("Вернуть можно в сведениях о Стене"),
  });
}

/**
 * A missing Wall or a missing list counts as not muted.
 */
export const isNotifyMuted = (wall: WallState | null, post: Row): boolean =>
  wall?.notify_muted?.includes(authorOf(post) ?? "") === true;

export async function toggleWallAuthorNotify(post: Row): Promise<void> {
  const author = authorOf(post);
  if (!author) return;
  // Remembered before the request, because both the value sent and the words afterwards depend on
  // the earlier state: an author who was muted is sent as false and gets the message that
  // notifications are back.
  const wasMuted = isNotifyMuted(wallState.get(), post);
  try {
    acceptWall(await api.muteWallNotify(author, !wasMuted));
  } catch (error) {
    toastFailure(error, "Не получилось");
    return;
  }
  const text = wasMuted ? "Снова уведомляем о постах {name}" : "О постах {name} больше не уведомляем";
  toast.success(translate(text, { name: nameOf(post) }));
}

/** Changes every post of an album: otherwise the others would stay as they were. */
export async function moderateWallPost(
  { posts }: Feed,
  keys: readonly string[],
  fields: Pick<Post, "wall_hidden" | "wall_safe">,
): Promise<void> {
  // The callers in the menu give one of the two fields. The test is for undefined and not for
  // falsiness, so `wall_hidden: false` is still sent as `hidden: false`.
  const { wall_hidden: hidden, wall_safe } = fields;
  const changes = keys.map(async (key) => {
    // A post that has left the list or has no id is skipped without a request or a message.
    const id = posts.list.get()?.byKey.get(key)?.id;
    if (!id) return;
    const changed = await api.wallAdminPost(id, hidden === undefined ? { wall_safe } : { hidden });
    // The server's answer is spread last and so wins over the value that was asked for.
    posts.change(key, (row) => ({ ...row, ...fields, ...(changed as Partial<Post>) }));
  });
  // Waits for all requests, so posts that succeeded keep their change although another failed.
  // Several failures give a single toast, with the first reason in the order of the keys.
  const failed = (await Promise.allSettled(changes)).find(({ status }) => status === "rejected");
  if (failed) toastFailure((failed as PromiseRejectedResult).reason, "Не получилось");
}

/** `hours` is the text typed, blank for ever. True when the ban is in force. */
export async function banWallAuthor(post: Row, hours: string, reason: string): Promise<boolean> {
  const author = authorOf(post);
  // Accepts a decimal comma: ` 1,5 ` becomes 1.5, while blank input becomes null.
  const span = hours.trim() === "" ? null : Number(hours.trim().replace(",", "."));
  // `span > 0` is false for NaN too, so words are refused along with 0 and negative numbers.
  // `isFinite` is needed because `Number` also reads the word Infinity.
  if (span !== null && !(span > 0 && Number.isFinite(span))) {
    toast.error(translate("Число часов"));
    return false;
  }
  if (!author) return false;
  try {
    await api.banWallUser(author, span, reason.trim());
  } catch (error) {
    toastFailure(error, "Не получилось");
    return false;
  }
  const name = nameOf(post);
  toast.success(
    span === null
      ? translate("{name}: запрет навсегда", { name })
      : translate("{name}: запрет на {hours} ч", { name, hours: span }),
  );
  return true;
}
