import { useRef } from "react";
import { Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { FeedWindowProps } from ".";
import { Bubble, isSameRun } from "./Bubble";
import { Composer } from "./Composer";
import { Header } from "./Header";
import { useFeed } from "./useFeed";

/** A channel or the Wall: its newest posts and a field to write in. */
export default function FeedWindow(props: FeedWindowProps) {
  return <Conversation key={props.chatId} {...props} />;
}

function Conversation(props: FeedWindowProps) {
  const t = useT();
  const { userId, peer, chats, chatId } = props;
  const { feed, rows } = useFeed(props);
  const scroller = useRef<HTMLDivElement>(null);
  const chat = chats.find(({ id }) => id === chatId);
  const isReader = peer?.readonly_bot || (chat?.kind === "channel" && chat.creator !== userId);
  // written here, the words of a secret chat would go out in the clear
  const canWrite = !isReader && chat?.kind !== "secret";

  return (
    <section aria-label={props.title} className="relative flex h-full flex-col bg-chat-canvas">
      <Header {...props} />
      {/* reversed, the browser itself keeps the newest message in view */}
      <div
        ref={scroller}
        className="chat-scroll under-header flex min-h-0 flex-1 touch-pan-y flex-col-reverse overflow-y-auto overscroll-contain px-3 wide:px-6"
      >
        <ol className="mx-auto w-full max-w-[56rem] pt-4 pb-20 wide:pb-4">
          {rows?.map((row, at) => (
            <Bubble
              key={row._key ?? row.id}
              row={row}
              previous={rows[at - 1]}
              isLast={!isSameRun(row, rows[at + 1])}
              userId={userId}
              hasAuthors={!peer && !props.saved}
            />
          ))}
        </ol>
        {!rows && (
          // most chats are there before it shows
          <p
            role="status"
            aria-label={t("Загрузка…")}
            className="m-auto text-primary transition-opacity delay-500 starting:opacity-0"
          >
            <Spinner />
          </p>
        )}
        {rows?.length === 0 && (
          <p className="m-auto rounded-pill bg-card px-4 py-2 text-small">{t("Сообщений пока нет")}</p>
        )}
      </div>
      {canWrite && <Composer feed={feed} onSend={() => scroller.current?.scrollTo({ top: 0 })} />}
    </section>
  );
}
