/*
 * Turns the keys of one list row into a day chip, an unread mark and then a service line, an
 * action line or a full message. `useRows` follows the chat's list but returns the same array
 * until one of the row's own records changes. `Message` works out the content once and shares it
 * between the bubble, the buttons, the reactions and the time. The guard around them holds a
 * damaged line to show instead of a record that fails.
 */
import "./row.css";
import { memo, use, useEffect, useState } from "react";
import { listToDraw } from "@/components/conversation/state";
import { Avatar, classes, RecordGuard } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { ReactionBar } from "@/components/stickers/reactions";
import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { type Readable, useStore } from "@/platform/store";
import { rememberSignedUrls } from "@/server/media";
import { chatList, findChat } from "@/stores/chats";
import { authorOf, conversationOf, type Row, type RowList } from "@/stores/conversation";
import { reactionKey } from "@/stores/settings";
import { BotButtons, buttonLines } from "./BotButtons";
import { Bubble } from "./Bubble";
import { contentOf, shownOf } from "./content";
import { type MessageRowProps, RowContext, type RunPlace } from "./context";
import { ActionLine, DamagedLine, DayChip, isServiceLine, ServiceLine, UnreadMark } from "./lines";
import { RowFrame } from "./RowFrame";
import { Time } from "./time";

/** Reads the messages of one row, as the same list until one of them changes. */
function createReader(keys: readonly string[]) {
  // Compared by identity, with undefined where the list had no record. The store must therefore
  // replace a record that changes; one altered in place would go unnoticed.
  let records: ReadonlyArray<Row | undefined> = [];
  let held: readonly Row[] = [];
  return (list: RowList | null): readonly Row[] => {
    // each row is asked with every new message, and most haven't changed
    if (records.length > 0 && keys.every((key, at) => list?.byKey.get(key) === records[at])) return held;
    // Reached on the first call, while `records` is empty, and whenever one of the records was
    // replaced, added or removed. If only the second of two changed, both are read again and a new
    // array results.
    records = keys.map((key) => list?.byKey.get(key));
    // A key without a record drops out, so the result can be shorter than `keys` or empty, and its
    // positions needn't match those in `records`.
    held = records.filter((row) => row !== undefined).map(shownOf);
    return held;
  };
}

/** The records behind a row's keys; a change elsewhere draws nothing anew. */
export function useRows(list: Readable<RowList | null>, keys: readonly string[]): readonly Row[] {
  // The reader remembers what it read last, so it has to outlive a single draw. One made anew each
  // time would return a new array each time.
  const [reader, setReader] = useState(() => ({ keys, read: createReader(keys) }));
  // Setting state while drawing makes React start this component over before it shows anything.
  // The test is by identity: an equal but new array of keys also begins with a fresh reader.
  if (reader.keys !== keys) setReader({ keys, read: createReader(keys) });
  return useStore(list, reader.read);
}

/** One message, or one album, with the day and the mark that stand above it. */
export const MessageRow = memo(function MessageRow({ chatId, keys, place }: MessageRowProps) {
  const rows = useRows(listToDraw(conversationOf(chatId)), keys);
  const [first] = rows;
  // A list that isn't there yet, or keys whose records are gone, leave nothing to draw, not even
  // the day.
  if (!first) return null;
  // Done while drawing and not in an effect, because the children are drawn after this line and
  // effects would run only after them.
  for (const { signed } of rows) rememberSignedUrls(signed);
  return (
    <>
      {place.newDay && <DayChip at={first.created_at} />}
      {place.unreadMark && <UnreadMark />}
      <RecordGuard record={rows} instead={<DamagedLine message={first} />}>
        {isServiceLine(first) ? (
          <ServiceLine message={first} />
        ) : first.action ? (
          <ActionLine message={first} />
        ) : (
          <Message chatId={chatId} rows={rows as [Row, ...Row[]]} place={place} />
        )}
      </RecordGuard>
    </>
  );
});

/**
 * The start of a run outranks the rest. Within a run, messages of one forward stand closest, 3 px
 * apart.
 */
const gapAbove = ({ firstOfRun, forwardRun }: RunPlace): string =>
  firstOfRun ? "mt-4" : forwardRun ? "mt-[3px]" : "mt-2";

/** Share of the row. Beside the list, large text would leave too little of it for a line of words. */
const WIDE = "min-[1024px]:max-w-[max(55%,min(85%,20rem))]";
/**
 * From 1024 px on WIDE takes over. With a 16 px root font, a row of 500 px gives max(275, min(425,
 * 320)) = 320 px, and one of 1000 px gives 550.
 */
const WIDTHS = `max-w-[72%] min-[640px]:max-w-[65%] ${WIDE}`;
/**
 * Voice messages get more of a narrow screen, 90% instead of 72%, as the player shares its line
 * with the transcribe button.
 */
const VOICE_WIDTHS = `max-w-[90%] min-[640px]:max-w-[70%] ${WIDE}`;

interface MessageProps extends Pick<MessageRowProps, "chatId" | "place"> {
  /**
   * The tuple type carries on the check in MessageRow: there is at least one row, so the first and
   * the last can be read without a test.
   */
  rows: readonly [Row, ...Row[]];
}

function Message({ chatId, rows, place }: MessageProps) {
  const { ownId, kind, isSoft, marks, actions } = use(RowContext);
  // The mark is looked up under the first row's key, for an album too. With it set, `contentOf`
  // treats a lone picture as a file, which also changes its frame.
  const isBroken = useStore(marks, ({ brokenImages }) => brokenImages.has(rows[0]._key));
  // True for a secret chat, which then gets no link card.
  const content = contentOf(rows, isBroken, kind === "secret");
  const { message, timePlace } = content;
  const isOwn = authorOf(message) === ownId;
  const isGroup = kind === "group";
  // Own messages have neither picture nor name. Without `isSoft` each message of the others has
  // both; with it, pictures appear in groups only and the name just at the start of a run.
  const hasPicture = !isOwn && (!isSoft || isGroup);
  const hasName = hasPicture && (!isSoft || place.firstOfRun);
  return (
    <RowFrame
      chatId={chatId}
      message={message}
      lastKey={rows.at(-1)!._key}
      isOwn={isOwn}
      className={gapAbove(place)}
    >
      {hasPicture && <Sender chatId={chatId} message={message} isLast={place.lastOfRun} />}
      <div
        className={classes(
          "flex min-w-0 flex-col",
          isOwn ? "items-end" : "items-start",
          message.voice_url ? VOICE_WIDTHS : WIDTHS,
        )}
      >
        {hasName && <SenderName message={message} />}
        <Bubble chatId={chatId} rows={rows} content={content} place={place} isOwn={isOwn} />
        {buttonLines(message).length > 0 && <BotButtons message={message} />}
        <ReactionBar
          reactions={message.reactions}
          size="s"
          onToggle={(key) => {
            // The bar reports a key alone, so the whole entry is looked up again. If that reaction
            // has gone in the meantime, the press does nothing.
            const entry = message.reactions?.find((reaction) => reactionKey(reaction) === key);
            if (entry) actions.react(message._key, { ...entry, key });
          }}
          className={classes("mt-1", isOwn && "justify-end")}
        />
        {timePlace === "below" && <Time row={message} isOwn={isOwn} />}
      </div>
    </RowFrame>
  );
}

/**
 * An empty username counts as a missing one.
 */
const nameOf = ({ sender }: Row): string => sender?.username || translate("Неизвестный");

function SenderName({ message }: { message: Row }) {
  const { actions } = use(RowContext);
  // Without an author's id the name is still shown, but the button is disabled.
  const id = authorOf(message);
  return (
    <button
      type="button"
      disabled={!id}
      tabIndex={-1}
      onClick={() => id && actions.openProfile(id)}
      className="msg-aside mb-0.5 max-w-full truncate px-1 text-small font-semibold text-primary"
    >
      {nameOf(message)}
    </button>
  );
}

/** Lighting the aura's flame takes longer than drawing a message: it moves on only after a pause in the writing. */
const FLAME_REST_MS = 300;

function useFlame(isWanted: boolean): boolean {
  // Begins as false, so a row that should burn from the start is first drawn plain.
  const [isBurning, setBurning] = useState(false);
  // Each change of the wish starts a new wait, and the cleanup drops the one before. Wanted at 0
  // ms and no longer at 200, the flame never lights: the second run finds both values false and
  // sets no timer.
  useEffect(
    () => (isBurning === isWanted ? undefined : after(FLAME_REST_MS, () => setBurning(isWanted))),
    [isBurning, isWanted],
  );
  return isBurning;
}

interface SenderProps {
  chatId: string;
  message: Row;
  isLast: boolean;
}

/** Who wrote it; the aura burns at the last of several messages only. */
function Sender({ chatId, message, isLast }: SenderProps) {
  const { actions } = use(RowContext);
  const id = authorOf(message);
  // The comparison with true makes a missing sender a plain false. Undefined would differ from the
  // initial false in `useFlame` and start a needless wait.
  const isBurning = useFlame(isLast && message.sender?.is_online === true);
  const picture = <Avatar id={id ?? "?"} avatarUrl={message.sender?.avatar_url} className="size-9" />;
  return (
    <button
      type="button"
      disabled={!id}
      tabIndex={-1}
      aria-label={translate("Профиль {name}", { name: nameOf(message) })}
      onClick={() => id && actions.openProfile(id)}
      className="press size-9 shrink-0 self-end"
    >
      {isBurning ? (
        <Burning chatId={chatId} id={id}>
          {picture}
        </Burning>
      ) : (
        picture
      )}
    </button>
  );
}

/**
 * A component of its own, so that only a burning row subscribes to the chat list and searches its
 * participants.
 */
function Burning({ chatId, id, children }: { chatId: string; id?: string; children: React.ReactNode }) {
  // The selector ignores the list it is handed and asks `findChat`; the subscription is there to
  // run it again when the list changes. An unknown chat or person gives undefined.
  const aura_color = useStore(
    chatList,
    () => findChat(chatId)?.participants?.find((person) => person.id === id)?.aura_color,
  );
  return (
    <AuraAvatar active owner={{ aura_color }} size={36}>
      {children}
    </AuraAvatar>
  );
}
