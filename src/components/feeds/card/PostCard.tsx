/*
 * Draws a post or an album as one card. The rows are looked up in the feed by their keys, and pass
 * through a guard to the layout, which stacks author, text or poll, link, attachments, delivery,
 * details and actions. The first post speaks for an album: sender, text, poll and long press come
 * from it, whereas attachments, delivery lines and actions get all the posts.
 */
import { memo, type PointerEvent } from "react";
import { LinkCard } from "@/components/content/cards";
import { copyWords, shownOf, useRows } from "@/components/conversation/row";
import { RecordGuard } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { findCardLink } from "@/platform/markup";
import { rememberSignedUrls } from "@/server/media";
import { Actions } from "./Actions";
import { Author } from "./Author";
import type { PostCardProps } from "./context";
import { DeliveryLines } from "./DeliveryLines";
import { Meta } from "./Meta";
import { PostAttachments } from "./PostAttachments";
import { PollBlock } from "./polls/PollBlock";
import { type PostRow, useSurroundings } from "./post";
import { followHold } from "./pressing";
import { Text } from "./Text";

/** A post, or an album as one. Its records come by their keys: a reaction draws this card anew and no other. */
export const PostCard = memo(function PostCard({ feed, keys }: PostCardProps) {
  const posts = useRows(feed.posts.list, keys).map(shownOf) as readonly PostRow[];
  const [post] = posts;
  // Without a row for its keys the card draws nothing. The hooks have already run by then.
  if (!post) return null;
  // Done while rendering and for every post of the album, so it precedes the drawing of any
  // attachment.
  for (const { signed } of posts) rememberSignedUrls(signed);
  return (
    <RecordGuard record={posts} instead={<DamagedCard id={post.id} />}>
      <Card feed={feed} posts={posts} post={post} />
    </RecordGuard>
  );
});

/**
 * Takes the place of a card that couldn't be drawn. It needs just the id, so it doesn't touch the
 * record that caused the trouble.
 */
function DamagedCard({ id }: { id: string }) {
  const t = useT();
  return (
    <article data-post-id={id} className="plate p-4 text-row text-muted-foreground">
      {t("Не удалось показать пост")}
    </article>
  );
}

interface CardProps extends Pick<PostCardProps, "feed"> {
  posts: readonly PostRow[];
  /** The first post of the album. */
  post: PostRow;
}

function Card({ feed, posts, post }: CardProps) {
  const { actions, channel, isWall } = useSurroundings();
  // The key finds the row in the feed and goes to the actions. The id may change once the server
  // has taken the post, while the key keeps pointing to the same row.
  const { _key: key, content, sender, poll } = post;
  // A failed post is pending as well: only one without any delivery counts as published.
  const isPending = post.delivery !== undefined;
  const link = content ? findCardLink(content, post.entities) : null;
  const hold = ({ currentTarget, target, nativeEvent }: PointerEvent) => {
    // React also passes on presses in a sheet that the card has opened
    if (isPending || !currentTarget.contains(target as Node)) return;
    // On the Wall a hold opens the menu while the finger still rests. Elsewhere, or without a
    // sender, it copies the text when the finger lifts, unless that is blank.
    if (isWall && sender) followHold(currentTarget, nativeEvent, { onHold: () => actions.openMenu(key) });
    else if (content?.trim()) followHold(currentTarget, nativeEvent, { onLift: () => copyWords(content) });
  };
  // Becomes the question of a poll if there is one, and stands by itself otherwise. A pending post
  // shows its text without the poll.
  const text = content ? <Text post={post} /> : null;
  return (
    <article
      data-post-id={post.id}
      onPointerDown={hold}
      // a long touch opens the card's menu: the browser's would open with it
      onContextMenu={(event) => {
        // A right click keeps the browser's menu, and so does an event that has no pointerType.
        if ((event.nativeEvent as globalThis.PointerEvent).pointerType === "touch") event.preventDefault();
      }}
      className="plate transition-[scale] duration-normal data-held:scale-[0.98] flex min-w-0 flex-col gap-2 p-4 pointer-coarse:select-none pointer-coarse:[-webkit-touch-callout:none]"
    >
      {isWall && sender && <Author post={post} sender={sender} />}
      {!isWall && channel?.sign_posts && sender && (
        <p className="text-row font-semibold">{sender.username}</p>
      )}
      {poll && !isPending ? (
        <PollBlock
          postId={post.id}
          question={text}
          poll={poll}
          onChange={(next) => feed.posts.change(key, (row): PostRow => ({ ...row, poll: next }))}
          openProfile={actions.openProfile}
        />
      ) : (
        text
      )}
      {link && <LinkCard url={link.url} text={content ?? ""} />}
      <PostAttachments feed={feed} posts={posts} />
      <DeliveryLines feed={feed} posts={posts} />
      <Meta post={post} />
      <Actions posts={posts} post={post} />
    </article>
  );
}
