/*
 * Lets the user choose who sees the saved pictures and, for the choice "selected", edit the list
 * of people let in. The choice is read from the own record and written with changeSetting; the
 * list is held by Viewers, which asks the server for it on mounting. A tap there changes the shown
 * list first and sends the request afterwards, and a failure undoes the change for that one
 * person. The same list goes into useCandidates, so whoever is added leaves the suggestions at
 * once.
 */
import { Check } from "lucide-react";
import { useState } from "react";
import { useFreshRecord } from "@/components/account/profile";
import {
  SearchField,
  SettingsCard,
  SettingsLabel,
  SettingsPage,
  SettingsRow,
  useNextButton,
} from "@/components/kit";
import { translate, translateInContext, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { inTurn } from "@/platform/turns";
import { api } from "@/server/api";
import { changeSetting, useOwnProfile } from "@/stores/profile";
import { useCandidates } from "./candidates";
import { Face, PeopleCard, type Person, usePeopleList, withoutPerson, withPerson } from "./people";

/** Labels in context "saved"; both are translated when shown. */
const CHOICES = [
  ["all", "Все", "Сохранёнки видит любой, кто открыл профиль"],
  ["selected", "Избранные люди", "Только те, кого вы добавили в список"],
  ["none", "Никто", "Сохранёнки видите только вы"],
] as const;

/** Who may look at the pictures that the user keeps. */
export default function ProfileSavedAccess() {
  const t = useT();
  useFreshRecord({ withLanguage: true });
  const profile = useOwnProfile();
  // Without a record, or without a value in it, the row "all" is ticked. Taps do nothing until
  // there is a record, and a tap on the ticked row sends nothing.
  const chosen = profile?.saved_visibility ?? "all";
  return (
    <SettingsPage title={t("Кто видит сохранёнки")}>
      <SettingsCard>
        {CHOICES.map(([value, label, hint]) => (
          <SettingsRow
            key={value}
            label={translateInContext("saved", label)}
            hint={t(hint)}
            pressed={value === chosen}
            trailing={value === chosen ? <Check size={20} className="shrink-0 text-primary" /> : null}
            onClick={() => profile && value !== chosen && void changeSetting("saved_visibility", value)}
          />
        ))}
      </SettingsCard>
      {chosen === "selected" && <Viewers userId={profile?.id ?? ""} />}
    </SettingsPage>
  );
}

/**
 * Mounted only while the choice is "selected": another choice drops the loaded list and the typed
 * text, and coming back asks the server anew.
 */
function Viewers({ userId }: { userId: string }) {
  const t = useT();
  const { people, setPeople, reload } = usePeopleList(api.listSavedViewers);
  const [text, setText] = useState("");
  // While the list is loading or has failed nobody counts as chosen, so the suggestions may then
  // offer somebody who is already on the server's list.
  const viewers = typeof people === "string" ? [] : people;
  const { candidates, isSearching } = useCandidates(text, userId, viewers);
  const { place, pressedAt } = useNextButton(viewers);

  // withPerson leaves "loading" and "failed" as they are, so an add made in either state shows
  // nothing until the reload brings the list. The check after the request uses the value of people
  // from the render that was tapped: a list that arrives in the meantime doesn't cancel the
  // reload.
  const add = async (person: Person) => {
    setPeople((list) => withPerson(list, person));
    setText("");
    try {
      await inTurn(turnOf(person), () => api.addSavedViewer(person.id));
      // the list has failed, or was asked for before this change: only a new request has everybody
      if (typeof people === "string") await reload();
    } catch (error) {
      // The undoing works on the list as it is by now, so other people added or removed during the
      // request are left alone.
      toastFailure(error, "Не получилось");
      setPeople((list) => withoutPerson(list, person.id));
    }
  };
  // A refused removal puts the person at the end of the list, not in the old place, because
  // withPerson appends.
  const remove = async (person: Person) => {
    setPeople((list) => withoutPerson(list, person.id));
    try {
      await inTurn(turnOf(person), () => api.removeSavedViewer(person.id));
    } catch {
      toast.error(translate("Не получилось"));
      setPeople((list) => withPerson(list, person));
    }
  };
  return (
    <>
      <SettingsLabel>{t("Кому открыто")}</SettingsLabel>
      <PeopleCard
        people={people}
        empty={t("Пока никого. Сохранёнки видите только вы — найдите человека ниже и добавьте.")}
        action={t("Убрать")}
        onAct={(person) => void remove(person)}
      />
      <div className="h-3 shrink-0" />
      <div ref={place} tabIndex={-1}>
        <SettingsCard>
          <div className="p-3">
            <SearchField
              value={text}
              onValueChange={setText}
              placeholder={t("Имя или ник")}
              aria-label={t("Поиск человека")}
            />
          </div>
          {candidates.length === 0 ? (
            <p role="status" className="px-4 py-3 text-small text-muted-foreground">
              {isSearching
                ? t("Ищу…")
                : text.trim()
                  ? t("Никого не нашлось. С кем переписки ещё не было — введите ник целиком.")
                  : t(
                      "Здесь люди, с которыми у вас есть переписка. Кого нет в списке — введите его ник целиком.",
                    )}
            </p>
          ) : (
            candidates.map((person, index) => (
              <SettingsRow
                key={person.id}
                leading={<Face person={person} size={32} />}
                label={person.username}
                trailing={<span className="text-small text-primary">{t("добавить")}</span>}
                onClick={() => {
                  // Noted before add, which changes the list straight away. The number is the
                  // row's place among the suggestions as they were when tapped.
                  pressedAt.current = index;
                  void add(person);
                }}
              />
            ))
          )}
        </SettingsCard>
      </div>
    </>
  );
}

/** Requests about one person go one after another: the last tap is what stays. */
const turnOf = ({ id }: Person) => `saved-viewer ${id}`;
