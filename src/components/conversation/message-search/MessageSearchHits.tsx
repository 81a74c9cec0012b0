/*
 * Renders found messages as a list of buttons, each with a picture, a heading, a date label and
 * the text with the query marked. It keeps no state and shows the hits in the order given; a tap
 * hands the whole hit to `onPick`. `showChat` goes down to `Picture` and `Heading`, which both
 * switch from the sender to the chat, so that a list over many chats says where a hit stands.
 */
import { AudioLines } from "lucide-react";
import { Avatar, Button } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { MessageSearchHit } from "@/server/api/records";
import { searchDateLabel } from "./date-label";
import { HighlightedText } from "./HighlightedText";

interface MessageSearchHitsProps {
  hits: readonly MessageSearchHit[];
  /**
   * May be passed as typed: `markQuery` trims it and ignores the case.
   */
  q: string;
  /** Says where each hit stands; without it, who wrote it. */
  showChat?: boolean;
  onPick: (hit: MessageSearchHit) => void;
  /**
   * The button for the next page needs both this and `onMore`; without either one the list simply
   * ends.
   */
  hasMore?: boolean;
  onMore?: () => void;
  /**
   * Disables that button and changes its words, while the hits listed so far stay in place.
   */
  loading?: boolean;
}

/** In a chat of two the title says who wrote. */
const isShared = ({ chat }: MessageSearchHit) =>
  chat.is_group || /^(group|channel|wall)$/.test(chat.kind ?? "");

/**
 * With `showChat`, a group "Team" and a sender "Ann" give "Team · Ann", and a chat of two gives
 * its title alone. Without it only the sender's name stands here, or nothing when the hit has no
 * sender.
 */
function Heading({ hit, showChat }: { hit: MessageSearchHit; showChat: boolean }) {
  const t = useT();
  const { chat, sender } = hit;
  const names: Record<string, string> = { saved: t("Избранное"), wall: t("Стена") };
  // A name fixed by the chat's kind wins over its title. `||` also replaces an empty title with
  // the general word, which `??` would let through.
  const title = names[chat.kind ?? ""] ?? (chat.title || t("Чат"));
  return (
    <span className="flex min-w-0 flex-1 gap-1">
      <span className="truncate font-semibold">{showChat ? title : sender?.username}</span>
      {showChat && sender && isShared(hit) && (
        <span className="min-w-12 truncate text-muted-foreground">· {sender.username}</span>
      )}
    </span>
  );
}

/**
 * The picture follows the same switch as the heading. A chat without a peer falls back to its own
 * id, and so does a hit without a sender.
 */
function Picture({ hit: { chat, sender }, showChat }: { hit: MessageSearchHit; showChat: boolean }) {
  return showChat ? (
    <Avatar id={chat.peer_id || chat.id} avatarUrl={chat.avatar_url} />
  ) : (
    <Avatar id={sender?.id || chat.id} avatarUrl={sender?.avatar_url} />
  );
}

/** Messages found, newest first, and the way to the next page. */
export function MessageSearchHits(props: MessageSearchHitsProps) {
  const { hits, q, showChat = false, onPick, hasMore, onMore, loading } = props;
  const t = useT();
  return (
    <>
      <ul>
        {hits.map((hit) => (
          <li key={hit.id} className="px-2">
            <button
              type="button"
              onClick={() => onPick(hit)}
              className="flex min-h-15 w-full gap-3 rounded-card px-2 py-2 text-left hover:bg-surface-3 focus-visible:outline-offset-[-2px] active:bg-surface-3"
            >
              <Picture hit={hit} showChat={showChat} />
              <span className="min-w-0 flex-1">
                <span className="flex items-baseline gap-2">
                  <Heading hit={hit} showChat={showChat} />
                  <span className="figures shrink-0 text-small text-muted-foreground">
                    {searchDateLabel(hit.created_at)}
                  </span>
                </span>
                <span className="line-clamp-2 text-muted-foreground">
                  {hit.transcript && (
                    <AudioLines
                      size={16}
                      role="img"
                      aria-label={t("Расшифровка голосового")}
                      className="mr-1 inline align-[-3px]"
                    />
                  )}
                  <HighlightedText text={hit.text ?? ""} q={q} />
                </span>
              </span>
            </button>
          </li>
        ))}
      </ul>
      {hasMore && onMore && (
        <Button variant="ghost" size="small" disabled={loading} onClick={onMore} className="mx-2 my-1">
          {loading ? t("Загрузка…") : t("Показать ещё")}
        </Button>
      )}
    </>
  );
}
