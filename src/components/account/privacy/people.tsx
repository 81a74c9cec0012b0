/*
 * Holds what the privacy pages share for lists of people: loading a list, changing it without the
 * server, and drawing it with one button for each person. The state is either an array or one of
 * the words "loading" and "failed", and both helpers pass the words through untouched. The card
 * changes nothing itself: it reports the press, and the page that owns the state decides when the
 * row goes.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import { Avatar, Button, SettingsCard, useIsHere, useNextButton } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { useT } from "@/platform/i18n";
import type { ProfileRecord } from "@/server/api/records";

export type Person = Pick<
  ProfileRecord,
  "id" | "username" | "avatar_url" | "is_online" | "aura_color" | "aura_text"
>;

/** "failed" isn't an empty list: there may be people on it. */
export type PeopleList = readonly Person[] | "loading" | "failed";

/** A list of the server's, asked for when the page opens; `reload` asks again without showing that. */
export function usePeopleList(load: () => Promise<Person[]>) {
  const [people, setPeople] = useState<PeopleList>("loading");
  const isHere = useIsHere();
  // The ref keeps the function of the first render, so reload stays the same between renders, and
  // a different load passed later is ignored. A failed reload replaces even a list that was shown
  // with "failed".
  const reload = useRef(async () => {
    const list = await load().catch(() => "failed" as const);
    // An answer that comes after the page has gone is dropped.
    if (isHere.current) setPeople(list);
  });
  useEffect(() => void reload.current(), []);
  return { people, setPeople, reload: reload.current };
}

/**
 * Adding somebody twice gives back the same array, so neither a double row nor a double key can
 * come of it.
 */
export const withPerson = (list: PeopleList, person: Person): PeopleList =>
  typeof list === "string" || list.some(({ id }) => id === person.id) ? list : [...list, person];

export const withoutPerson = (list: PeopleList, id: string): PeopleList =>
  typeof list === "string" ? list : list.filter((person) => person.id !== id);

/**
 * Somebody whose is_online is missing counts as offline. The class names are written out whole
 * because Tailwind finds them by scanning the source: 32 goes with size-8, 36 with size-9.
 */
export const Face = ({ person, size }: { person: Person; size: 32 | 36 }) => (
  <AuraAvatar active={person.is_online === true} owner={person} size={size}>
    <Avatar id={person.id} avatarUrl={person.avatar_url} className={size === 32 ? "size-8" : "size-9"} />
  </AuraAvatar>
);

interface PeopleCardProps {
  people: PeopleList;
  /** The text of an empty list. */
  empty: string;
  /** The label of each person's button. */
  action: string;
  onAct: (person: Person) => void;
}

/** People of whom each can be taken off the list. */
export function PeopleCard({ people, empty, action, onAct }: PeopleCardProps) {
  const t = useT();
  // The element with this ref surrounds all three states, so it stays in place when the last
  // person goes and the card gives way to the text. Its tabIndex of -1 lets code focus it while
  // the Tab key passes it by.
  const { place, pressedAt } = useNextButton(people);
  return (
    <div ref={place} tabIndex={-1}>
      {typeof people === "string" ? (
        <Note>{people === "loading" ? t("Загрузка…") : t("Не удалось загрузить список")}</Note>
      ) : people.length === 0 ? (
        <Note>{empty}</Note>
      ) : (
        <SettingsCard>
          {people.map((person, index) => (
            <div key={person.id} className="flex min-h-[51px] flex-wrap items-center gap-3 px-4 py-2">
              <Face person={person} size={36} />
              <span className="min-w-24 flex-1 truncate text-row">{person.username}</span>
              <Button
                variant="secondary"
                size="small"
                aria-label={`${action}: ${person.username}`}
                onClick={() => {
                  // Has to come before onAct, which may take the row away at once. With three
                  // people and a press on row 0, the former row 1 is at 0 afterwards.
                  pressedAt.current = index;
                  onAct(person);
                }}
              >
                {action}
              </Button>
            </div>
          ))}
        </SettingsCard>
      )}
    </div>
  );
}

export const Note = ({ children }: { children: ReactNode }) => (
  <SettingsCard>
    <p className="px-4 py-3.5 text-small text-muted-foreground">{children}</p>
  </SettingsCard>
);
