/*
 * Shows the comments of one post in a sheet and keeps them fresh while it is open. useComments
 * polls the server through a CommentList and leaves out blocked authors; the user's own comments
 * that the list doesn't have yet are appended, and threadRows turns both into the rows drawn.
 * Answering goes through the draft that Composer reads, sending through the feeds store, and
 * deleting through the list.
 */
import { MessageCircle } from "lucide-react";
import { useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { Sheet } from "@/components/kit";
import { after, every } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";
import type { PostComment } from "@/server/api/records";
import { useBlockedUsers } from "@/stores/blocked";
import {
  commentDraftOf,
  pendingComments,
  sendComment,
  unlistedComments,
  watchOwnComments,
} from "@/stores/feeds";
import type { CommentActions } from "./CommentItem";
import { CommentList, countShown } from "./CommentList";
import { CommentRow } from "./CommentRow";
import { Composer } from "./Composer";
import { rootOf, threadRows } from "./threads";

const REFRESH_MS = 5000;
/** Until then the bar with the answered comment is drawn above the field. */
const FOCUS_AFTER_MS = 30;

export interface PostCommentsProps {
  postId: string;
  ownId: string;
  mayComment: boolean;
  /** Why the user can't comment, in the composer's place; without it the advice to subscribe. */
  refusal?: string;
  /** May delete others' comments, too. */
  mayModerate: boolean;
  openProfile?: (userId: string) => void;
  /** Called with the number of comments whenever the server tells it. */
  onCount: (count: number) => void;
  onClose: () => void;
}

/**
 * Owns the list for as long as the sheet is mounted. `comments` is null until the first reply, as
 * opposed to an empty list.
 */
function useComments(postId: string, onCount: (count: number) => void) {
  const [list] = useState(() => new CommentList(postId));
  const held = useStore(list.comments);
  const blocked = useBlockedUsers();
  const comments = useMemo(
    () => held?.filter(({ author }) => !blocked.has(author?.id ?? "")) ?? null,
    [held, blocked],
  );
  // Asks at once, then at intervals; `every` returns what stops it on unmounting.
  useEffect(() => {
    list.refresh();
    return every(REFRESH_MS, list.refresh);
  }, [list]);
  useEffect(() => watchOwnComments(postId, list.add), [postId, list]);
  // Of 5 comments, one deleted and one by a blocked user, 3 are counted.
  const count = comments && countShown(comments);
  // Lets the effect depend on the count alone: a new onCount doesn't report the same number again.
  const tellCount = useEffectEvent(onCount);
  useEffect(() => {
    if (count !== null) tellCount(count);
  }, [count]);
  return { list, comments };
}

/** The comments of a post, as threads, and a field for one's own. */
export default function PostComments(props: PostCommentsProps) {
  const { postId, mayComment, refusal, openProfile, onClose } = props;
  const { list, comments } = useComments(postId, props.onCount);
  const pending = useStore(pendingComments);
  // Which threads the user opened or closed, by root id; for the others threadRows decides.
  const [choices, setChoices] = useState<ReadonlyMap<string, boolean>>(new Map());
  const [sentId, setSentId] = useState<string | null>(null);
  const field = useRef<HTMLTextAreaElement>(null);
  const rows = useMemo(() => {
    const own = unlistedComments(postId, pending, comments ?? []);
    // Own comments show even before the first reply; null, which reads as loading, remains when
    // there is nothing of either.
    return comments || own.length > 0 ? threadRows([...(comments ?? []), ...own], choices) : null;
  }, [comments, pending, postId, choices]);

  const openThread = (rootId: string, isOpen: boolean) =>
    setChoices((held) => new Map(held).set(rootId, isOpen));
  // Kept the same between refreshes, or the memoised CommentItem would be drawn anew with each.
  const actions = useMemo((): CommentActions => {
    const draft = commentDraftOf(postId);
    const reply = (replyTo: PostComment) => {
      draft.set((held) => ({ ...held, replyTo }));
      after(FOCUS_AFTER_MS, () => field.current?.focus());
    };
    const remove = async (id: string) => {
      try {
        // The server goes first: if it refuses, the comment and the draft stay as they are.
        // Afterwards a draft that answered the deleted comment becomes a plain one, with its text
        // kept.
        await list.remove(id);
        draft.set((held) => (held.replyTo?.id === id ? { ...held, replyTo: null } : held));
        list.refresh();
      } catch (error) {
        toastFailure(error, "Ошибка");
      }
    };
    return { reply: mayComment ? reply : undefined, remove: (id) => void remove(id), openProfile };
  }, [list, postId, mayComment, openProfile]);
  const send = () => {
    // Read before the sending, so that it doesn't matter what sendComment leaves in the draft.
    const { replyTo } = commentDraftOf(postId).get();
    const id = sendComment(postId);
    if (!id) return;
    // Opens the thread, even one that was closed, so that the new answer has a row to scroll to.
    if (replyTo) openThread(rootOf(comments ?? [], replyTo.id), true);
    setSentId(id);
  };

  return (
    <Sheet
      title={translate("Комментарии")}
      icon={MessageCircle}
      onClose={onClose}
      className="flex flex-col gap-3 overflow-hidden [--sheet-most:75dvh]"
    >
      <ul className="-mx-1 min-h-40 flex-1 overflow-y-auto overscroll-contain px-1">
        {!rows && <Note>{translate("Загрузка…")}</Note>}
        {rows?.length === 0 && <Note>{translate("Пока нет комментариев")}</Note>}
        {rows?.map((row) => (
          <CommentRow
            key={row.kind === "comment" ? row.comment.id : `${row.rootId} ${row.kind}`}
            row={row}
            isJustSent={row.kind === "comment" && row.comment.id === sentId}
            mayRemove={(author) => props.mayModerate || author === props.ownId}
            actions={actions}
            onOpen={openThread}
          />
        ))}
      </ul>
      {mayComment ? (
        <Composer postId={postId} field={field} onSend={send} />
      ) : (
        <p className="border-t border-divider pt-3 text-center text-small text-muted-foreground">
          {refusal ?? translate("Подпишитесь, чтобы комментировать")}
        </p>
      )}
    </Sheet>
  );
}

/**
 * A list item, since it stands directly in the list.
 */
const Note = ({ children }: { children: string }) => (
  <li className="py-10 text-center text-row text-muted-foreground">{children}</li>
);
