import "./row.css";
import { Check, CheckCheck, Clock } from "lucide-react";
import { memo, use } from "react";
import { Avatar, Button, classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import {
  authorOf,
  conversationOf,
  isReadByOthers,
  lastMessageText,
  localisePreview,
  outbox,
  type Row,
} from "@/stores/conversation";
import { type MessageRowProps, type Place, RowContext } from "./context";
import { clockTime, dayLabel } from "./times";

/** The element of a row: "msg-" and the message's id, which changes once when the server names it. */
export const rowId = ({ id }: Pick<Row, "id">): string => `msg-${id}`;

const CHIP = "mx-auto my-4 w-fit max-w-[80%] rounded-pill bg-card px-3 py-1 text-center text-small";

export const MessageRow = memo(function MessageRow({ chatId, keys, place }: MessageRowProps) {
  const { list } = conversationOf(chatId);
  const [first = ""] = keys;
  const row = useStore(list, (held) => held?.byKey[first]);
  if (!row) return null;
  return (
    <>
      {place.newDay && <li className={CHIP}>{dayLabel(row.created_at)}</li>}
      {authorOf(row) ? (
        <Message row={row} place={place} chatId={chatId} keys={keys} />
      ) : (
        <li className={CHIP}>{row.content}</li>
      )}
    </>
  );
});

function Message({ row, place, chatId, keys }: MessageRowProps & { row: Row }) {
  const t = useT();
  const { ownId, kind, actions, marks } = use(RowContext);
  const isFound = useStore(marks, ({ foundId }) => foundId === row._key);
  const author = authorOf(row);
  const isOwn = author === ownId;
  const hasAuthor = kind === "group" && !isOwn;
  return (
    <li
      id={rowId(row)}
      className={classes(
        "flex items-end gap-2",
        place.firstOfRun ? "mt-4" : "mt-2",
        isOwn && "justify-end",
        isFound && "msg-found",
      )}
    >
      {hasAuthor && (
        <Avatar
          id={author}
          avatarUrl={row.sender?.avatar_url}
          className={classes("size-8", !place.lastOfRun && "invisible")}
        />
      )}
      <div className={classes("flex max-w-[min(82%,34rem)] flex-col", isOwn && "items-end")}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: a pointer's way to the menu */}
        <div
          data-bubble
          onContextMenu={(event) => {
            event.preventDefault();
            actions.openMenu(row._key, { x: event.clientX, y: event.clientY });
          }}
          className={classes(
            "on-fill max-w-full rounded-bubble px-3.5 py-2 text-body",
            isOwn
              ? "rounded-br-bubble-tail bg-bubble-own text-bubble-own-foreground"
              : "rounded-bl-bubble-tail bg-bubble-in font-medium text-bubble-in-foreground",
          )}
        >
          {hasAuthor && place.firstOfRun && (
            <p className="text-small font-semibold">{row.sender?.username}</p>
          )}
          {row.reply_to && <Answered row={row} />}
          {keys.map((key) => (
            <Content key={key} chatId={chatId} messageKey={key} />
          ))}
          <Meta row={row} isOwn={isOwn} />
        </div>
        {row.delivery?.state === "failed" && (
          <p className="mt-1 flex items-center gap-1 text-small text-destructive">
            {t(row.delivery.cancelled ? "Отменено" : "Не отправлено")}
            <Button size="small" variant="ghost" onClick={() => outbox.retry(chatId, keys)}>
              {t("Повторить")}
            </Button>
            <Button size="small" variant="ghost" onClick={() => outbox.remove(chatId, keys)}>
              {t("Удалить")}
            </Button>
          </p>
        )}
      </div>
    </li>
  );
}

/** What the message says; until every kind of it can be drawn, in words. */
function Content({ chatId, messageKey }: { chatId: string; messageKey: string }) {
  const t = useT();
  const row = useStore(conversationOf(chatId).list, (held) => held?.byKey[messageKey]);
  if (!row) return null;
  const { content, file_name, cipher } = { ...row, ...row.opened?.fields };
  const words = cipher && !content ? t("Зашифрованное сообщение") : lastMessageText(row);
  return <span className="whitespace-pre-wrap">{content || file_name || words}</span>;
}

function Answered({ row: { reply_to } }: { row: Row }) {
  const t = useT();
  const { actions } = use(RowContext);
  if (!reply_to) return null;
  return (
    <button
      type="button"
      title={t("К цитируемому сообщению")}
      onClick={() => actions.jumpTo(reply_to.id)}
      className="mb-1 block w-full border-l-2 border-current pl-2 text-left text-small opacity-85"
    >
      <span className="block truncate font-semibold">{reply_to.sender_username}</span>
      <span className="line-clamp-1">{reply_to.quote ?? localisePreview(reply_to.preview)}</span>
    </button>
  );
}

function Meta({ row, isOwn }: { row: Row; isOwn: boolean }) {
  const t = useT();
  const [Mark, state] = row.delivery
    ? [Clock, t("Отправляется")]
    : isReadByOthers(row)
      ? [CheckCheck, t("Прочитано")]
      : [Check, t("Доставлено")];
  return (
    <span className="figures float-right mt-2 -mb-0.5 ml-3 flex items-center gap-1 text-tiny">
      {row.is_edited && t("изм.")} {clockTime(row.created_at)}
      {isOwn && row.delivery?.state !== "failed" && <Mark size={14} aria-label={state} role="img" />}
    </span>
  );
}

export type { Place };
