/*
 * Shows what a query finds outside the list of chats: people to write to, then messages. Two
 * searches run on each render, one for people and one for message text, and each fills its own
 * section. A picked message leaves a jump for its chat and then selects that chat; a picked person
 * starts a direct chat, whose answer may come after the user has moved on. Both ways call
 * `onPicked` before they select a chat.
 */
import { useState } from "react";
import { startDirectChat, usePeopleSearch } from "@/components/chats/new-chat";
import {
  MessageSearchHits,
  setPendingSearchJump,
  useMessageSearch,
} from "@/components/conversation/message-search";
import { Avatar, Button } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { useT } from "@/platform/i18n";
import type { Chat, ChatKind, MessageSearchHit, PersonHit } from "@/server/api/records";
import { openChat } from "@/stores/chats";
import type { ChatListProps } from "./ChatList";

/** So many people show until the user asks for the others. */
const FIRST_PEOPLE = 5;

function Heading({ children }: { children: string }) {
  return <h2 className="px-4 pt-4 pb-1 text-small font-semibold text-muted-foreground">{children}</h2>;
}

function Person({ person, onPick }: { person: PersonHit; onPick: () => void }) {
  const t = useT();
  return (
    <li className="px-2">
      <button
        type="button"
        onClick={onPick}
        className="flex h-[max(--spacing(15),3rem)] w-full items-center gap-3 rounded-card px-2 text-left hover:bg-surface-3 focus-visible:outline-offset-[-2px] active:bg-surface-3"
      >
        <AuraAvatar active={false} owner={person} size={40}>
          <Avatar id={person.id} avatarUrl={person.avatar_url} />
        </AuraAvatar>
        <span className="min-w-0 flex-1">
          <span className="block truncate font-semibold">{person.username}</span>
          <span className="flex text-muted-foreground">
            <span className="truncate">{person.bio || `@${person.username}`}</span>
            <span className="shrink-0 whitespace-pre"> · {t("написать")}</span>
          </span>
        </span>
      </button>
    </li>
  );
}

interface SearchResultsProps {
  query: string;
  chats: readonly Chat[];
  /** Some of them stand above, with the query in their names. */
  hasChats: boolean;
  page: ChatListProps;
  onPicked: () => void;
}

/** What the query finds beyond the user's chats: people to write to, and messages. */
export default function SearchResults({ query, chats, hasChats, page, onPicked }: SearchResultsProps) {
  const t = useT();
  const people = usePeopleSearch(query, page.userId, chats);
  const search = useMessageSearch(query.trim().replace(/^@/, ""));
  // Holds the query that was expanded, not a flag: with another query the comparison fails and the
  // list is short again, with no effect needed to reset it. Returning to the expanded query shows
  // everyone again.
  const [expandedFor, setExpandedFor] = useState<string | null>(null);
  const shownPeople = expandedFor === query ? people : people.slice(0, FIRST_PEOPLE);
  // With 12 people found, 5 are shown and the button offers the other 7; once expanded, this is 0
  // and the button goes.
  const others = people.length - shownPeople.length;

  // Lets the messages section say that nothing was found, or that the search failed, only when
  // chats and people are empty too. Otherwise a finished search without hits leaves the section
  // out.
  const isEmpty = !hasChats && people.length === 0 && search.hits.length === 0;

  const openHit = ({ id, chat }: MessageSearchHit) => {
    // Stored before the chat is selected, so that the jump is already there when the conversation
    // opens.
    setPendingSearchJump(chat.id, id);
    onPicked();
    page.onSelectChat(chat.id, chat.title, chat.kind as ChatKind | undefined);
  };

  const writeTo = (person: PersonHit) => {
    onPicked();
    // Read after `onPicked`, so that a change made by that call isn't taken for the user opening
    // another chat.
    const before = openChat.get();
    void startDirectChat(person.id, {
      ...page,
      onSelectChat(...chat) {
        // an answer that comes late must not take away the chat that was opened meanwhile
        if (openChat.get() === before) page.onSelectChat(...chat);
      },
    });
  };

  return (
    <>
      {people.length > 0 && (
        <section>
          <Heading>{t("Люди")}</Heading>
          <ul>
            {shownPeople.map((person) => (
              <Person key={person.id} person={person} onPick={() => writeTo(person)} />
            ))}
          </ul>
          {others > 0 && (
            <Button variant="ghost" size="small" onClick={() => setExpandedFor(query)} className="mx-2">
              {t("Ещё люди: {n}", { n: others })}
            </Button>
          )}
        </section>
      )}
      {search.active && (search.loading || search.hits.length > 0 || isEmpty) && (
        <section>
          <Heading>{t("Сообщения")}</Heading>
          {search.hits.length === 0 ? (
            <p role="status" className="px-4 py-2 text-muted-foreground">
              {t(search.loading ? "Ищу…" : search.error ? "Поиск сейчас недоступен" : "Ничего не найдено")}
            </p>
          ) : (
            <MessageSearchHits
              hits={search.hits}
              q={query.trim().replace(/^@/, "")}
              showChat
              onPick={openHit}
              hasMore={search.hasMore}
              onMore={search.more}
              loading={search.loading}
            />
          )}
        </section>
      )}
    </>
  );
}
