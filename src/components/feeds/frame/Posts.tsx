/*
 * Draws the scrolling column of post cards and, if there are none, a note that says why. `shown`
 * supplies the groups and the range to draw, while `position` looks after the scrolling: it
 * receives the three elements on mounting and is told whenever other cards have been drawn.
 * `OlderButton` asks `position` for earlier posts. The layout effects run in the order they are
 * written, so the blocked users are set and the elements attached before the first `afterDraw`.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { PostCard } from "@/components/feeds/card";
import { Button, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBlockedUsers } from "@/stores/blocked";
import { authorOf, rowsIn } from "@/stores/conversation";
import { BlockedNote } from "./BlockedNote";
import type { FeedState } from "./state";

/** The cards of a feed, one under the other, the newest last. */
export function Posts({ state }: { state: FeedState }) {
  const { feed, shown, position } = state;
  // Indexes into `groups`, with `to` exclusive as in `slice`: with 50 groups, `from` 30 and `to`
  // 50, the last 20 are drawn.
  const { groups, from, to } = useStore(shown);
  // Only the value at mounting counts: `useState` below keeps it, so a list that arrives later
  // doesn't turn this into a remembered feed.
  const isKnown = useStore(feed.posts.list, (list) => list !== null);
  // the posts were loaded before: the feed opens at its old place without an entrance
  const [isRemembered] = useState(isKnown);
  const blocked = useBlockedUsers();
  useLayoutEffect(() => shown.setBlocked(blocked), [shown, blocked]);
  // The arrow hands the result on to React, which calls it as the cleanup if it is a function.
  // Braces around the call would lose it; the same goes for `attach` below.
  useLayoutEffect(() => shown.follow(), [shown]);

  // These three elements are drawn even when there are no groups, so the refs are filled by the
  // time `attach` runs and the `!` there holds.
  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const cards = useRef<HTMLOListElement>(null);
  useLayoutEffect(
    () => position.attach({ feed: scroller.current!, content: content.current!, cards: cards.current! }),
    [position],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever other cards are drawn
  useLayoutEffect(() => position.afterDraw(isRemembered), [position, groups, from, to, isRemembered]);

  // The browser's own scroll anchoring is turned off, as it would shift the view in addition to
  // `position`. The inner column is at least as high as the view and aligned to its end, so a few
  // posts stand at the bottom.
  return (
    <div
      ref={scroller}
      className="chat-scroll under-header min-h-0 flex-1 touch-pan-y overflow-y-auto overscroll-contain px-3 [overflow-anchor:none] wide:px-6"
    >
      <div
        ref={content}
        className="mx-auto flex min-h-full w-full max-w-160 flex-col justify-end pt-4 pb-[calc(var(--mint-nav-space,0px)+var(--feed-foot,5.5rem))]"
      >
        <OlderButton state={state} />
        <ol ref={cards} className="flex flex-col">
          {groups.slice(from, to).map(({ id, keys }) => (
            <li key={id} className="-mx-3 min-w-0 px-3 pb-3 [contain-intrinsic-size:auto_20rem]">
              <PostCard feed={feed} keys={keys} />
            </li>
          ))}
        </ol>
        {groups.length === 0 && <Note state={state} />}
      </div>
    </div>
  );
}

function OlderButton({ state: { feed, shown, position } }: { state: FeedState }) {
  const t = useT();
  const hasOlder = useStore(feed.posts.list, (list) => list?.hasOlder === true);
  const isLoading = useStore(feed.state, ({ loadingOlder }) => loadingOlder);
  // Groups that are loaded but not drawn count too: with `from` at 30 the button stays even if
  // `hasOlder` is false.
  const isMoreHeld = useStore(shown, ({ from }) => from > 0);
  // stays until the oldest cards are drawn: at the very top no scrolling could make up for its height
  if (!hasOlder && !isMoreHeld) return null;
  return (
    <Button
      size="small"
      variant="ghost"
      disabled={isLoading}
      onClick={() => void position.loadOlderPosts()}
      className="mx-auto mb-3"
    >
      {t(isLoading ? "Загружаю…" : "Показать старые посты")}
    </Button>
  );
}

/** Why there are no posts. */
function Note({ state: { feed } }: { state: FeedState }) {
  const t = useT();
  const channel = useStore(feed.channel);
  const first = useStore(feed.state, (loading) => loading.first);
  // Empty means loaded and complete. A null list, or one with older posts still to come, is
  // treated as loading below.
  const isEmpty = useStore(feed.posts.list, (list) => list !== null && !list.hasOlder);
  const [isLate, setLate] = useState(false);
  const blocked = useBlockedUsers();
  const held = useStore(feed.posts.list);
  // shown late: most feeds are loaded before
  useEffect(() => {
    // The first drawing is transparent. A frame later the class goes, and the transition waits
    // another 300 ms before it fades in, so a feed that loads quickly shows no flash of the
    // spinner.
    const frame = requestAnimationFrame(() => setLate(true));
    return () => cancelAnimationFrame(frame);
  }, []);
  const note = "m-auto max-w-100 rounded-card bg-card px-5 py-3 text-center text-row text-balance";
  if (first === "missing") return <p className={note}>{t("Такого канала нет")}</p>;
  // `done` alone isn't enough: while older posts remain, the feed can't be called empty although
  // no card is drawn.
  if (first !== "done" || !isEmpty) {
    return (
      <p
        role="status"
        className={`m-auto flex items-center gap-3 text-row text-muted-foreground transition-opacity delay-300 ${isLate ? "" : "opacity-0"}`}
      >
        <Spinner /> {t("Загрузка…")}
      </p>
    );
  }
  const isManager = channel?.my_role === "owner" || channel?.my_role === "admin";
  // The list may hold posts although no group is drawn. The set names each author once, however
  // many posts they have.
  const authors = new Set(rowsIn(held).map((post) => authorOf(post) ?? ""));
  const blockedAuthors = [...authors].filter((id) => blocked.has(id));
  // Comes before the other reasons: if posts by blocked authors are held, a note that the channel
  // has none would be untrue.
  if (!feed.isWall && blockedAuthors.length > 0) {
    return <BlockedNote authorIds={blockedAuthors} className={note} />;
  }
  if (channel?.tg_state === "pending") {
    return <p className={note}>{t("Подключаем канал по ссылке — посты появятся в течение минуты")}</p>;
  }
  if (channel?.tg_state === "error") {
    return <p className={note}>{t("Не удалось подключить канал по ссылке")}</p>;
  }
  if (feed.isWall) return <p className={note}>{t("На Стене пока пусто. Напишите первым.")}</p>;
  return (
    <p className={note}>{t(isManager ? "Постов пока нет. Опубликуйте первый." : "В канале пока пусто")}</p>
  );
}
