import { ChevronDown } from "lucide-react";
import { useEffect, useEffectEvent, useMemo, useRef } from "react";
import { takePendingSearchJump } from "@/components/conversation/message-search";
import { MessageRow, rowId } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/window";
import { Button, IconButton, Spinner } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { loaderOf, type RowList } from "@/stores/conversation";
import { type FeedRow, feedRows } from "./rows";
import { type FeedHandle, ROW_WINDOW_STEP } from "./view";

const FOUND_MS = 2500;
/** So near to an end the next rows are fetched. */
const NEAR_PX = 600;
const FAR_FROM_BOTTOM_PX = 400;

const nextFrame = () => new Promise(requestAnimationFrame);

function useFeedRows({ conversation, view }: WindowState, list: RowList | null) {
  const before = useRef<readonly FeedRow[]>([]);
  const hidden = useStore(conversation.hidden);
  const leaving = useStore(conversation.leaving);
  const { rowWindow: count, unreadMarkId } = useStore(view);
  const drawn = useMemo(() => {
    const isHidden = ({ _key }: { _key: string }) => hidden.has(_key) || leaving.has(_key);
    return list && feedRows(list, { isHidden, count, unreadMarkId }, before.current);
  }, [list, hidden, leaving, count, unreadMarkId]);
  useEffect(() => {
    before.current = drawn?.rows ?? [];
  }, [drawn]);
  return drawn;
}

export function Feed({ state, isActive }: { state: WindowState; isActive: boolean }) {
  const t = useT();
  const { chatId, conversation, view, marks } = state;
  const loader = loaderOf(chatId);
  const list = useStore(conversation.list);
  const { first, isLoadingOlder, isSearching } = useStore(loader.state);
  const jumpDownVisible = useStore(view, (held) => held.jumpDownVisible);
  const drawn = useFeedRows(state, list);
  const scroller = useRef<HTMLDivElement>(null);

  const drawMore = (count = ROW_WINDOW_STEP) =>
    view.set((held) => ({ ...held, rowWindow: held.rowWindow + count }));

  const hands = useEffectEvent(
    (): FeedHandle => ({
      scrollToBottom(isSmooth = false) {
        if (conversation.list.get()?.hasNewer) {
          loader
            .returnToLatest()
            .then(() => scroller.current?.scrollTo({ top: 0 }))
            .catch(() => toast.error(t("Не удалось вернуться к последним сообщениям")));
        } else scroller.current?.scrollTo({ top: 0, behavior: isSmooth ? "smooth" : "auto" });
      },
      async jumpTo(messageId) {
        const key = await loader.reach(messageId);
        const held = conversation.list.get();
        if (!key || !held) {
          toast(t("Сообщение не найдено — возможно, удалено"));
          return;
        }
        const rowWindow = held.order.length - held.order.indexOf(key) + 20;
        view.set((now) => ({ ...now, rowWindow: Math.max(now.rowWindow, rowWindow) }));
        await nextFrame();
        await nextFrame();
        document
          .getElementById(rowId(held.byKey[key]!))
          ?.scrollIntoView({ block: "center", behavior: "smooth" });
        marks.set((now) => ({ ...now, foundId: key }));
        after(FOUND_MS, () => marks.set((now) => (now.foundId === key ? { ...now, foundId: null } : now)));
      },
    }),
  );
  useEffect(() => {
    state.feed.current = hands();
    return () => {
      state.feed.current = null;
    };
  }, [state]);

  const isKnown = list !== null || first === "failed";
  useEffect(() => {
    if (!isKnown) return;
    // the first frame shows one screenful, the next ones a little more
    const frame = requestAnimationFrame(() => {
      raise("velk:feed-ready", { chatId });
      requestAnimationFrame(() =>
        view.set((held) => ({ ...held, rowWindow: Math.max(held.rowWindow, ROW_WINDOW_STEP) })),
      );
    });
    return () => cancelAnimationFrame(frame);
  }, [isKnown, chatId, view]);

  // after each render: a hit may be picked in the chat that is open already
  useEffect(() => {
    const id = isActive && first === "done" && takePendingSearchJump(chatId);
    if (id) state.feed.current?.jumpTo(id);
  });

  const onScroll = () => {
    const { scrollTop, scrollHeight, clientHeight } = scroller.current!;
    const fromBottom = -scrollTop;
    const isFar = fromBottom > FAR_FROM_BOTTOM_PX;
    view.set((held) => (held.jumpDownVisible === isFar ? held : { ...held, jumpDownVisible: isFar }));
    if (scrollHeight - clientHeight - fromBottom < NEAR_PX) {
      if (drawn?.above) drawMore();
      else if (list?.hasOlder) void loadOlder();
    }
    if (fromBottom < NEAR_PX && list?.hasNewer) void loader.loadNewer();
  };
  const loadOlder = async () => {
    const before = conversation.list.get()?.order.length ?? 0;
    if (await loader.loadOlder()) drawMore((conversation.list.get()?.order.length ?? 0) - before);
  };

  return (
    <div className="relative flex min-h-0 flex-1 flex-col">
      {/* reversed, the browser itself keeps the newest message in view */}
      <div
        ref={scroller}
        onScroll={onScroll}
        className="chat-scroll under-header flex min-h-0 flex-1 touch-pan-y flex-col-reverse overflow-y-auto overscroll-contain px-3 wide:px-6"
      >
        <div className="mx-auto w-full max-w-[56rem] pt-4 pb-20 wide:pb-4">
          {list?.hasOlder && !drawn?.above && (
            <Button
              size="small"
              variant="ghost"
              disabled={isLoadingOlder}
              onClick={() => void loadOlder()}
              className="mx-auto flex"
            >
              {t(isLoadingOlder ? "Загружаю…" : "Показать более ранние")}
            </Button>
          )}
          <ol>
            {drawn?.rows.map(({ keys, place }) => (
              <MessageRow key={keys[0]} chatId={chatId} keys={keys} place={place} />
            ))}
          </ol>
        </div>
        {!isKnown && (
          // most chats are there before it shows
          <p
            role="status"
            aria-label={t("Загрузка…")}
            className="m-auto text-primary transition-opacity delay-500 starting:opacity-0"
          >
            <Spinner />
          </p>
        )}
        {isKnown && !list?.order.length && (
          <p className="m-auto rounded-pill bg-card px-4 py-2 text-small">
            {t(first === "failed" ? "Не удалось загрузить сообщения" : "Сообщений пока нет")}
          </p>
        )}
      </div>
      {isSearching && (
        <p
          role="status"
          className="lift-1 absolute inset-x-0 top-[calc(var(--glass-h,0px)+0.5rem)] mx-auto flex w-fit items-center gap-2 rounded-pill bg-card px-4 py-2 text-small"
        >
          <Spinner /> {t("Ищем сообщение…")}
        </p>
      )}
      {(jumpDownVisible || list?.hasNewer) && (
        <IconButton
          label={t(list?.hasNewer ? "К последним сообщениям" : "Вниз")}
          variant="pill"
          onClick={() => state.feed.current?.scrollToBottom(true)}
          className="absolute right-4 bottom-20 wide:bottom-4"
        >
          <ChevronDown size={22} />
        </IconButton>
      )}
    </div>
  );
}
