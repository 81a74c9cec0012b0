/*
 * Draws the last messages of a chat as small bubbles, scrolled down to the newest. The list may
 * arrive twice, first from the cache and then from the server, whose answer replaces the cached
 * one. The component takes out what blocked users wrote, works out for each message whose it is
 * and whether a name belongs above it, and hands that to the bubble. A null list means that there
 * is nothing to show yet, and then the area stays blank.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { CachedMediaImage, classes } from "@/components/kit";
import { formatClockTime } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { api, mediaUrl } from "@/server/api";
import type { Message } from "@/server/api/records";
import { readMessages } from "@/server/cache";
import { useBlockedUsers } from "@/stores/blocked";
import { isImageFile, messageSnippet } from "../snippet";

const SHOWN = 30;

/** The newest messages of a chat: the cached ones at once, then the server's. */
function useLatestMessages(chatId: string): readonly Message[] | null {
  const [messages, setMessages] = useState<readonly Message[] | null>(null);
  useEffect(() => {
    // Turns false when the chat changes or the peek goes away, so an answer that arrives late
    // can't overwrite the messages of the chat shown by then.
    let isWanted = true;
    const show = (latest: readonly Message[]) => {
      if (isWanted) setMessages(latest);
    };
    const load = async () => {
      const cached = (await readMessages(chatId))?.messages ?? [];
      // An empty cache isn't shown: it would claim that there are no messages while the server is
      // still being asked.
      if (cached.length > 0) show(cached.slice(-SHOWN));
      try {
        const { messages: latest } = await api.syncMessages(chatId, { limit: SHOWN });
        show(latest);
      } catch {
        // After a failed request cached messages stay as they are; without them the empty list
        // ends the waiting.
        if (cached.length === 0) show([]);
      }
    };
    setMessages(null);
    void load();
    return () => {
      isWanted = false;
    };
  }, [chatId]);
  return messages;
}

/**
 * Ids are compared as strings, so 7 and "7" are the same sender. A message with neither field
 * gives an empty string.
 */
const senderOf = ({ sender, sender_id }: Message): string => String(sender?.id ?? sender_id ?? "");

interface BubbleProps {
  message: Message;
  myId: string;
  isOwn: boolean;
  name: string | undefined;
}

function Bubble({ message, myId, isOwn, name }: BubbleProps) {
  const text = messageSnippet(message, myId);
  const picture = isImageFile(message) && message.file_preview;
  return (
    <div
      className={classes(
        "max-w-[80%] rounded-bubble px-3 py-1.5 text-small",
        isOwn
          ? "self-end rounded-br-bubble-tail bg-bubble-own text-bubble-own-foreground"
          : "self-start rounded-bl-bubble-tail bg-bubble-in text-bubble-in-foreground",
      )}
    >
      {name && <span className="block truncate font-semibold">{name}</span>}
      {picture && (
        <CachedMediaImage src={mediaUrl(picture)} className="my-1 h-24 w-40 rounded-[12px] object-cover" />
      )}
      <span className="flex flex-wrap items-end justify-end gap-x-2">
        {text && <span className="line-clamp-4 min-w-0 flex-1 whitespace-pre-wrap">{text}</span>}
        <time className="figures text-tiny">{formatClockTime(message.created_at)}</time>
      </span>
    </div>
  );
}

interface ChatPeekProps {
  chatId: string;
  myId: string;
  /** Others' messages carry their names. */
  group: boolean;
}

/** A look into a chat without opening it: nothing counts as read. */
export function ChatPeek({ chatId, myId, group }: ChatPeekProps) {
  const t = useT();
  const latest = useLatestMessages(chatId);
  const blocked = useBlockedUsers();
  // Stays undefined while nothing has come. A list made up of blocked senders alone becomes empty
  // and shows the text for no messages.
  const messages = useMemo(
    () => latest?.filter((message) => !blocked.has(senderOf(message))),
    [latest, blocked],
  );
  const area = useRef<HTMLDivElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest one shows after every change
  useLayoutEffect(() => {
    if (area.current) area.current.scrollTop = area.current.scrollHeight;
  }, [messages]);

  if (messages?.length === 0) {
    return (
      <p className="grid h-full place-items-center text-row text-muted-foreground">
        {t("Сообщений пока нет")}
      </p>
    );
  }
  return (
    <div
      ref={area}
      className="flex h-full touch-pan-y flex-col gap-1 overflow-y-auto overscroll-contain bg-chat-canvas px-3 pt-7 pb-3 [mask-image:linear-gradient(transparent,black_28px)] [scrollbar-width:none] [&>*]:first:mt-auto"
    >
      {messages?.map((message, at) => {
        const sender = senderOf(message);
        const isOwn = sender === String(myId);
        const before = messages[at - 1];
        // Blocked messages are gone by now, so runs join across them: with others' messages from
        // A, A, B in a group, the first and the third get a name.
        const isNewSender = !before || senderOf(before) !== sender;
        const name = group && !isOwn && isNewSender ? message.sender?.username : undefined;
        return <Bubble key={message.id} message={message} myId={myId} isOwn={isOwn} name={name} />;
      })}
    </div>
  );
}
