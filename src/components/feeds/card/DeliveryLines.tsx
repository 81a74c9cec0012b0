/*
 * Turns the deliveries of a post, or of an album's posts, into up to two lines: one for what
 * failed, with retry and delete, and one for what is still going up, with a bar and a cancel
 * button. An album that failed in part can show both. The buttons pass the feed and the keys
 * concerned to the publisher, and are left out when the surroundings have none.
 */
import { X } from "lucide-react";
import { Button, IconButton } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { type Delivery, useUploads } from "@/stores/conversation";
import type { PostCardProps } from "./context";
import { type PostRow, useSurroundings } from "./post";

interface PostsProps extends Pick<PostCardProps, "feed"> {
  posts: readonly PostRow[];
}

/** What keeps a post from being published, or how far it is. */
export function DeliveryLines({ feed, posts }: PostsProps) {
  // Retry and delete must touch the failed posts alone, so only these go to Failure. Progress gets
  // all of them, because its percentage is that of the whole album.
  const failed = posts.filter(({ delivery }) => delivery?.state === "failed");
  return (
    <>
      {failed.length > 0 && <Failure feed={feed} posts={failed} />}
      <Progress feed={feed} posts={posts} />
    </>
  );
}

function Failure({ feed, posts }: PostsProps) {
  const { publisher } = useSurroundings();
  const keys = posts.map(({ _key }) => _key);
  // "Cancelled" needs every failed post to be cancelled: one cancelled and one broken off read as
  // not published.
  const isStopped = posts.every(({ delivery }) => delivery?.state === "failed" && delivery.cancelled);
  return (
    <p className="flex flex-wrap items-center gap-x-1 text-small">
      <span className="mr-1 font-semibold text-destructive">
        {translate(isStopped ? "Отменено" : "Не опубликовано")}
      </span>
      {publisher && (
        <>
          <Button size="small" variant="ghost" className="px-2" onClick={() => publisher.retry(feed, keys)}>
            {translate("Повторить")}
          </Button>
          <Button size="small" variant="ghost" className="px-2" onClick={() => publisher.remove(feed, keys)}>
            {translate("Удалить")}
          </Button>
        </>
      )}
    </p>
  );
}

/** A beginning upload can be seen, too. */
const LEAST_PERCENT = 3;

const percentOf = (delivery: Delivery | undefined): number => {
  // A post without a delivery is already up and counts in full. One whose delivery has no percent,
  // such as a failed one, counts as nothing.
  if (!delivery) return 100;
  return "percent" in delivery ? delivery.percent : 0;
};

/** Of all files of the post together: they go up one after another. */
function Progress({ feed, posts: held }: PostsProps) {
  const { publisher } = useSurroundings();
  // Both hooks stand before the early return, since hooks must run in the same order on every
  // render.
  const posts = useUploads(held);
  // Only deliveries with a percent can still be stopped, so these are also the keys that the
  // cancel button sends.
  const uploading = posts.filter(({ delivery }) => delivery && "percent" in delivery);
  if (uploading.length === 0) return null;
  // The mean is over the whole album: one post already up, one at 50 and one at 0 give (100 + 50 +
  // 0) / 3 = 50%. The length can't be zero here, as something is uploading.
  const percent = Math.round(
    posts.reduce((sum, { delivery }) => sum + percentOf(delivery), 0) / posts.length,
  );
  const isProcessing = uploading.some(({ delivery }) => delivery?.state === "processing");
  // Rounding lets 99.5 pass for 100, so "publishing" may appear just before the end. Compression,
  // if any post is at it, is shown instead of either.
  const label = percent < 100 ? `${percent}%` : translate("публикация…");
  return (
    <p role="status" className="figures flex items-center gap-3 text-tiny text-muted-foreground">
      <span className="h-1 flex-1 overflow-hidden rounded-pill bg-ink/10">
        <span
          className="block h-full bg-primary transition-[width] duration-150"
          style={{ width: `${Math.max(LEAST_PERCENT, percent)}%` }}
        />
      </span>
      {isProcessing ? translate("сжатие") : label}
      {publisher && (
        <IconButton
          label={translate("Отменить загрузку")}
          onClick={() =>
            publisher.stop(
              feed,
              uploading.map(({ _key }) => _key),
            )
          }
          className="size-7"
        >
          <X size={16} />
        </IconButton>
      )}
    </p>
  );
}
