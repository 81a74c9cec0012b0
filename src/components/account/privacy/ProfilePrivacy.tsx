/*
 * Lets the user manage blocked people, visibility settings and adult content, and links to related
 * pages. The switches show what the own profile says and write through changeSetting, so the
 * store, not the page, holds their state. Blocked people come as a separate list, from which a
 * person is taken once the server has agreed. Settings further down are rendered when the page is
 * to be whole. Adult content has its own flow, with a question before switching on and fresh reads
 * after saving.
 */
import { Ban, Images } from "lucide-react";
import { useRef, useState } from "react";
import { useNavigate } from "react-router";
import { useFreshRecord, useWholePage } from "@/components/account/profile";
import {
  Button,
  SettingsCard,
  SettingsLabel,
  SettingsNote,
  SettingsPage,
  SettingsRow,
  SettingsSwitch,
} from "@/components/kit";
import { canEnableAdult } from "@/platform/device";
import { translateInContext, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { changeBlock } from "@/stores/blocked";
import { rereadWall } from "@/stores/feeds";
import { syncNotificationSounds } from "@/stores/notify";
import { changeSetting, useOwnProfile } from "@/stores/profile";
import { tellPacksChanged } from "@/stores/stickers";
import { Note, PeopleCard, type Person, usePeopleList, withoutPerson } from "./people";

/** In context "saved". The page where it is chosen has longer words. */
const SAVED_VISIBILITY = { all: "Все", selected: "Избранные", none: "Никто" } as const;

/**
 * One element used in several places, which React allows because elements are immutable. It
 * mustn't shrink, or a full page could squeeze the gaps away.
 */
const gap = <div className="h-3 shrink-0" />;

/** Whom the user keeps away, and what others see of them. */
export default function ProfilePrivacy() {
  const t = useT();
  const navigate = useNavigate();
  useFreshRecord({ withLanguage: true });
  const profile = useOwnProfile();
  const isWhole = useWholePage();
  // A missing profile or field counts as off here and for the other comparisons with true. Last
  // seen is the opposite: it counts as shown unless the field is exactly false. An empty record
  // thus gives isHidden false and showsLastSeen true.
  const isHidden = profile?.hide_online === true;
  const showsLastSeen = profile?.show_last_seen !== false;
  const asksFirst = profile?.confirm_chats === true;
  const isUnlisted = profile?.hide_from_search === true;
  // Makes a handler for one field: change("hide_online") called with true becomes
  // changeSetting("hide_online", true). The result isn't awaited, and the switch moves when the
  // profile in the store does. The handlers are of use once there is a profile, so the switches
  // are disabled until then.
  const change = (key: keyof ProfileRecord) => (isOn: boolean) => void changeSetting(key, isOn);
  return (
    <SettingsPage title={t("Конфиденциальность")}>
      <Blocked />
      <SettingsLabel>{t("Статус")}</SettingsLabel>
      <SettingsCard>
        <SettingsSwitch
          label={t("Скрыть, что я в сети")}
          hint={
            isHidden
              ? t("Статус «Скрыт»: собеседники видят вас не в сети")
              : t("Собеседники видят, когда вы в сети")
          }
          checked={isHidden}
          onCheckedChange={change("hide_online")}
          disabled={!profile}
        />
      </SettingsCard>
      {gap}
      <SettingsCard>
        <SettingsRow
          icon={Images}
          label={t("Кто видит сохранёнки")}
          value={translateInContext("saved", SAVED_VISIBILITY[profile?.saved_visibility ?? "all"])}
          onClick={() => navigate("/profile/saved-access")}
        />
      </SettingsCard>
      {gap}
      <SettingsCard>
        <SettingsSwitch
          label={t("Показывать время последнего входа")}
          hint={
            showsLastSeen
              ? t("Собеседники видят «в сети 5 минут назад»")
              : t("Собеседники не увидят, когда вы заходили")
          }
          checked={showsLastSeen}
          onCheckedChange={change("show_last_seen")}
          disabled={!profile || isHidden}
        />
      </SettingsCard>
      {isHidden && (
        <SettingsNote>
          {t("Пока включено «Скрыть, что я в сети», время последнего входа не показывается никому.")}
        </SettingsNote>
      )}
      {gap}
      <SettingsCard>
        <SettingsSwitch
          label={t("Подтверждать новые чаты")}
          hint={
            asksFirst
              ? t("Новый собеседник сначала присылает запрос — писать и звонить он сможет, когда вы примете")
              : t("Выключено — новые чаты появляются сразу")
          }
          checked={asksFirst}
          onCheckedChange={change("confirm_chats")}
          disabled={!profile}
        />
      </SettingsCard>
      {gap}
      <SettingsCard>
        <SettingsSwitch
          label={t("Не показывать меня в поиске")}
          hint={
            isUnlisted
              ? t("По нику вас найдут только те, с кем уже есть общий чат. По ссылке на профиль — как обычно")
              : t("Выключено — вас находят по нику в поиске людей")
          }
          checked={isUnlisted}
          onCheckedChange={change("hide_from_search")}
          disabled={!profile}
        />
      </SettingsCard>
      {isWhole && <Rest profile={profile} />}
    </SettingsPage>
  );
}

/** What lies below the first screenful. */
function Rest({ profile }: { profile: ProfileRecord | null }) {
  const t = useT();
  const navigate = useNavigate();
  // The adult setting also appears where it can't be enabled, provided the account has it on
  // already; otherwise the user could not switch it off from such a device.
  return (
    <>
      {(canEnableAdult() || profile?.allow_adult === true) && <AdultContent profile={profile} />}
      {gap}
      <SettingsCard>
        <SettingsRow label={t("Правила")} onClick={() => navigate("/terms")} />
        <SettingsRow label={t("Политика конфиденциальности")} onClick={() => navigate("/privacy")} />
      </SettingsCard>
      {gap}
      <SettingsCard>
        <SettingsRow
          label={t("Устройства")}
          hint={t("Где выполнен вход; выйти с любого или со всех")}
          onClick={() => navigate("/profile/devices")}
        />
        <SettingsRow
          label={t("Перенести секретные чаты")}
          hint={t("Ключи на другое ваше устройство — по QR или коду")}
          onClick={() => navigate("/profile/secret-transfer")}
        />
        <SettingsRow
          label={t("Почта для восстановления")}
          hint={(profile?.email_verified && profile.email) || t("Без неё забытый пароль не вернуть")}
          onClick={() => navigate("/profile/email")}
        />
        <SettingsRow
          danger
          label={t("Удалить аккаунт")}
          hint={t("Безвозвратно, со всеми сообщениями")}
          onClick={() => navigate("/profile/delete")}
        />
      </SettingsCard>
      {gap}
      <Note>{t("Остальные настройки — кто видит профиль и обложку — пока в разработке.")}</Note>
    </>
  );
}

/**
 * Keeps the list in step with the server by removing a person after the unblocking has succeeded,
 * not before. A failure therefore leaves the row where it was, ready for another try.
 */
function Blocked() {
  const t = useT();
  const { people, setPeople } = usePeopleList(api.listBlocks);
  /** Ids on their way to the server: a second tap would say so twice. */
  const [leaving] = useState(() => new Set<string>());
  const unblock = async ({ id, username }: Person) => {
    // The set is created once and changed in place, so it is up to date at once, without a render.
    // Of two quick taps on the same person, the first adds the id and the second finds it and
    // stops; other people can be unblocked meanwhile.
    if (leaving.has(id)) return;
    leaving.add(id);
    try {
      await changeBlock(id, false);
    } catch (error) {
      toastFailure(error, "Не получилось");
      // Leaves before the row is removed and success is announced. The finally block still runs,
      // so the id is released and the button works again.
      return;
    } finally {
      leaving.delete(id);
    }
    // Works on the list as it is now rather than as it was at the tap. If two people are unblocked
    // at the same time, the reply that comes second must not bring the first person back.
    setPeople((list) => withoutPerson(list, id));
    toast.success(t("{name} разблокирован", { name: username }));
  };
  return (
    <>
      <SettingsLabel>
        <Ban size={15} aria-hidden />
        {t("Заблокированные")}
      </SettingsLabel>
      <PeopleCard
        people={people}
        empty={t(
          "Никого. Заблокировать можно из карточки пользователя — его сообщения и пуши перестанут приходить.",
        )}
        action={t("Разблокировать")}
        onAct={(person) => void unblock(person)}
      />
    </>
  );
}

/** Switching it on is a statement about one's age, so it asks first. */
function AdultContent({ profile }: { profile: ProfileRecord | null }) {
  const t = useT();
  // Just says whether the question is open. Whether adult content is on comes from the profile, so
  // the switch stays off while the user is being asked and until the change has reached the store.
  const [isAsking, setAsking] = useState(false);
  const isOn = profile?.allow_adult === true;
  const card = useRef<HTMLDivElement>(null);
  // Closes the question, both for "Отмена" and at the start of saving. isAsking is still the value
  // from the render that made this function, so it tells whether the question was open even after
  // setAsking(false). When the setting is switched off there was no question, and the focus stays
  // where it is.
  const stopAsking = () => {
    setAsking(false);
    // the button that had the focus is gone
    if (isAsking) card.current?.querySelector<HTMLElement>("[role=switch]")?.focus();
  };
  // The question closes before the request is sent, so it can't be answered twice while the reply
  // is on its way.
  const save = async (isAllowed: boolean) => {
    stopAsking();
    // The reads below must wait for a saved setting: sent earlier, they could be answered by the
    // old one. With another outcome nothing has changed for them, so they are left out.
    if ((await changeSetting("allow_adult", isAllowed)) !== "saved") return;
    // the server goes by it when it lists sounds, packs and posts
    void syncNotificationSounds();
    tellPacksChanged();
    // Read again just when the setting goes on, since posts held back until now have to be
    // fetched.
    if (isAllowed) rereadWall();
  };
  // Switching on merely opens the question, whereas switching off saves straight away. The
  // question also disappears once the profile says that the setting is on, even if isAsking is
  // still true, for instance after a change that came from elsewhere.
  return (
    <>
      <SettingsLabel>{t("Контент")}</SettingsLabel>
      <div ref={card}>
        <SettingsCard>
          <SettingsSwitch
            label={t("Показывать 18+")}
            hint={
              isOn
                ? t("Паки для взрослых и посты Стены без отметки «4+» видны")
                : t("Паки для взрослых и посты Стены без отметки «4+» скрыты")
            }
            checked={isOn}
            onCheckedChange={(isWanted) => (isWanted ? setAsking(true) : void save(false))}
            disabled={!profile}
          />
          {isAsking && !isOn && (
            <div className="grid gap-3 px-4 py-3">
              <p className="text-small">
                {t(
                  "Паки с пометкой 18+ могут содержать грубую лексику и материалы для взрослых. Включая показ, вы подтверждаете, что вам есть 18 лет.",
                )}
              </p>
              <div className="flex flex-wrap gap-2">
                <Button size="small" onClick={() => save(true)}>
                  {t("Мне есть 18, включить")}
                </Button>
                <Button variant="secondary" size="small" onClick={stopAsking}>
                  {t("Отмена")}
                </Button>
              </div>
            </div>
          )}
        </SettingsCard>
      </div>
    </>
  );
}
