/*
 * Offers people from the user's chats and adds the ticked ones to the running call. Chats, the
 * call's state and the own profile come from stores, and the list is worked out anew on each
 * render, so somebody who joins meanwhile drops out of it. The search narrows only what is
 * displayed, not what has been ticked. Confirming hands over the ids and closes the sheet.
 */
import { Check, UserPlus } from "lucide-react";
import { useState } from "react";
import { Avatar, Button, classes, SearchField, Sheet } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { addPeople, useCalls } from "@/stores/calls";
import { chatList } from "@/stores/chats";
import { useOwnProfile } from "@/stores/profile";
import { callCandidates } from "./candidates";

/** With fewer people than this there is no search field. */
const SEARCH_FROM = 7;

/** Adds people to the running call: a call of two becomes a group's. */
export default function AddToCallSheet({ onClose }: { onClose: () => void }) {
  const t = useT();
  const own = useOwnProfile();
  const chats = useStore(chatList);
  const chatId = useCalls(({ chat }) => chat?.id);
  const peers = useCalls(({ group }) => group.peers);
  const peer = useCalls(({ pair }) => pair.peer);
  // Ids in the order of the taps. They outlive the search: tick two people, type a text that
  // matches neither, and the button still shows (2).
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [text, setText] = useState("");
  // Takes in the user, the other side of a call of two and the peers of a group's call, so the
  // same set serves both kinds of call.
  const present = new Set([own?.id ?? "", peer?.id ?? "", ...peers]);
  const candidates = callCandidates(chats, chatId, present);
  // Spaces at the ends and case don't matter: " AN " finds "Ivan". An empty text matches
  // everybody.
  const wanted = text.trim().toLowerCase();
  const found = candidates.filter(({ name }) => name.toLowerCase().includes(wanted));
  // Builds a new array each time, as React compares by reference and would skip a render for a
  // changed old one.
  const toggle = (id: string) =>
    setChosen(chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id]);
  // Shown only when the list is empty. With no candidates there is nobody to call at all;
  // otherwise it is the search that matched nobody.
  const note = candidates.length === 0 ? "Некого позвать: нужны переписки с людьми" : "Никого не нашлось";
  return (
    <Sheet
      title={t("Добавить в звонок")}
      icon={UserPlus}
      onClose={onClose}
      className="z-call"
      scrimClassName="z-call"
      data-call-part
    >
      {candidates.length >= SEARCH_FROM && (
        <SearchField
          value={text}
          onValueChange={setText}
          placeholder={t("Поиск по нику")}
          aria-label={t("Поиск по нику")}
        />
      )}
      <ul className="-mx-2 grid max-h-[45dvh] gap-1 overflow-y-auto">
        {found.map(({ id, name, avatarUrl }) => {
          const isChosen = chosen.includes(id);
          return (
            <li key={id}>
              <button
                type="button"
                aria-pressed={isChosen}
                onClick={() => toggle(id)}
                className={classes(
                  "press focus-inside flex w-full items-center gap-3 rounded-card px-2 py-2 text-left hover:bg-ink/4",
                  isChosen && "bg-primary/10",
                )}
              >
                <Avatar id={id} avatarUrl={avatarUrl} />
                <span className="min-w-0 flex-1 truncate text-row">{name}</span>
                {isChosen && <Check size={20} aria-hidden className="text-primary" />}
              </button>
            </li>
          );
        })}
      </ul>
      {found.length === 0 && <p className="text-center text-row text-muted-foreground">{t(note)}</p>}
      <Button
        disabled={chosen.length === 0}
        onClick={() => {
          // The disabled button guarantees at least one id here. The sheet closes right away,
          // without waiting for anybody to answer.
          addPeople(chosen);
          onClose();
        }}
      >
        {t("Позвать")}
        {chosen.length > 0 && ` (${chosen.length})`}
      </Button>
    </Sheet>
  );
}
