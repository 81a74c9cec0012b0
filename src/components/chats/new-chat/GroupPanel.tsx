/*
 * Draws the group tab: the name, a strip of the members picked so far, the search field and the
 * people to choose from. Picks live in the form above, so they stay while the search text changes.
 * A row and a member's chip both go through toggle, which sends a new members array up through
 * change. The button that creates the group belongs to the dialog; here the name field gets the
 * same action.
 */
import { Check, X } from "lucide-react";
import { useEffect, useRef } from "react";
import { Avatar, classes, Input } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { DialogFinds } from "./dialog-search";
import { onEnter } from "./enter";
import type { PanelProps } from "./form";
import { choosablePeople, type Person } from "./people";
import { EmptyNote, Result } from "./Result";
import { StickySearch } from "./StickySearch";

/** One line whatever it holds: the people below stay under the finger that picks them. */
function Members({ members, onRemove }: { members: readonly Person[]; onRemove: (person: Person) => void }) {
  const t = useT();
  const line = useRef<HTMLUListElement>(null);
  // The number of members at the last effect. It starts with the current number, so a strip
  // mounted with members in it doesn't scroll at once.
  const before = useRef(members.length);
  useEffect(() => {
    // Scrolls to the end just when the number grew, as new members are appended there. From 2 to 3
    // it scrolls; from 3 to 2 it stays, so the chips don't run away from somebody removing
    // several.
    if (members.length > before.current) line.current?.scrollTo({ left: line.current.scrollWidth });
    before.current = members.length;
  }, [members]);
  // Has to come after the hooks, which must run in every render. The hint is as high as the strip
  // (h-12), so the first pick doesn't shift the list.
  if (members.length === 0) {
    return (
      <p className="flex h-12 items-center px-1 text-small text-muted-foreground">
        {t("Выберите хотя бы двух участников")}
      </p>
    );
  }
  return (
    <ul
      ref={line}
      className="-mx-edge flex h-12 items-center gap-2 overflow-x-auto px-edge [scrollbar-width:none] wide:-mx-6 wide:px-6"
    >
      {members.map((person) => (
        <li key={person.id} className="shrink-0">
          <button
            type="button"
            title={t("Удалить")}
            onClick={() => onRemove(person)}
            className="press touch-area flex h-8 max-w-44 items-center gap-1 rounded-pill bg-accent-soft pr-2 pl-3 text-small font-medium"
          >
            <span className="truncate">{person.username}</span>
            <X size={14} aria-hidden className="shrink-0" />
          </button>
        </li>
      ))}
    </ul>
  );
}

interface GroupPanelProps extends PanelProps {
  finds: DialogFinds;
  candidates: readonly Person[];
  userId: string;
  onCreate: () => void;
}

/** A name and at least two people. */
export function GroupPanel({ form, change, finds, candidates, userId, onCreate }: GroupPanelProps) {
  const t = useT();
  const { members, text, groupName } = form;
  const people = choosablePeople(candidates, finds.people, text, userId);
  // Compared by id: the same person may arrive as another object from the candidates or from the
  // search.
  const isMember = (person: Person) => members.some(({ id }) => id === person.id);
  // For a chip this always removes, since the strip holds members and nobody else. For a row it
  // adds or removes.
  const toggle = (person: Person) =>
    change({
      members: isMember(person) ? members.filter(({ id }) => id !== person.id) : [...members, person],
    });
  return (
    <>
      <Input
        value={groupName}
        onChange={(event) => change({ groupName: event.target.value })}
        onKeyDown={onEnter(onCreate)}
        placeholder={t("Название группы")}
        aria-label={t("Название группы")}
      />
      <Members members={members} onRemove={toggle} />
      <StickySearch text={text} label={t("Имя из переписок или ник")} onChange={(text) => change({ text })} />
      {people.length === 0 ? (
        <EmptyNote>{finds.text ? t("Ничего не найдено") : t("Введите имя или ник участника")}</EmptyNote>
      ) : (
        <ul>
          {people.map((person) => (
            <Result
              key={person.id}
              picture={<Avatar id={person.id} avatarUrl={person.avatar_url} />}
              name={person.username}
              isBot={person.is_bot}
              isChosen={isMember(person)}
              onPick={() => toggle(person)}
            >
              <span
                aria-hidden
                className={classes(
                  "grid size-6 shrink-0 place-items-center rounded-pill border-2",
                  isMember(person) ? "border-primary bg-primary text-primary-foreground" : "border-border",
                )}
              >
                {isMember(person) && <Check size={16} className="stroke-3" />}
              </span>
            </Result>
          ))}
        </ul>
      )}
    </>
  );
}
