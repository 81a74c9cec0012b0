/*
 * Explains the Wall and holds the user's settings for it: translation, hidden authors and hiding
 * the Wall altogether, plus the list of bans for administrators. Most of it is drawn from the
 * shared wallState, which the functions below update with the server's answers, so the sheet
 * redraws without state of its own. Bans are the exception: BanList loads them when it mounts and
 * keeps them locally.
 */
import { type ReactNode, useEffect, useState } from "react";
import { Button, CheckBox, Sheet, useBusy } from "@/components/kit";
import { canEnableAdult } from "@/platform/device";
import { translate } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { WallBanEntry } from "@/server/api/records";
import { acceptWall, hideSection, patchWall, wallState } from "@/stores/chats";
import { rereadWall } from "@/stores/feeds";
import { formatBanDate } from "./ban-date";

export interface WallInfoSheetProps {
  /** Opens a person's card in place of this sheet. */
  openProfile: (userId: string) => void;
  onClose: () => void;
}

const complain = (): void => void toast.error(translate("Не получилось"));

/**
 * Patches the flag first so the checkbox answers at once, then takes over the server's state. On
 * failure the flag is turned back, which works because the checkbox passes the opposite of what it
 * showed.
 */
async function setTranslate(isOn: boolean): Promise<void> {
  patchWall({ translate: isOn });
  try {
    acceptWall(await api.setWallTranslate(isOn));
  } catch {
    patchWall({ translate: !isOn });
    complain();
  }
}

/**
 * Unmutes an author. The server's answer shortens the list of hidden authors.
 */
async function showAuthor(id: string): Promise<void> {
  try {
    acceptWall(await api.muteWallAuthor(id, false));
    // Read again because the posts already held were fetched while this author was hidden.
    rereadWall();
  } catch {
    complain();
  }
}

async function hideWall(): Promise<void> {
  // only from the Wall: the user may have gone to another screen meanwhile
  if ((await hideSection("wall")) && location.pathname === "/wall") navigate("/chat");
}

/** What the Wall is, and how this user wants it. */
export default function WallInfoSheet({ openProfile, onClose }: WallInfoSheetProps) {
  const wall = useStore(wallState);
  // Nothing is drawn until the Wall's state is there.
  if (!wall) return null;
  const { translate: isTranslated, translate_available, muted_authors = [], is_admin } = wall;
  // Only an explicit false turns translation off; a missing field counts as available.
  const mayTranslate = translate_available !== false;
  return (
    <Sheet title={translate("Стена")} icon="navWall" onClose={onClose} className="gap-5 [--sheet-most:80dvh]">
      <p className="text-row">
        {translate(
          canEnableAdult()
            ? "Общая лента: пишут все, читают все. Посты без отметки «Контент 4+» видят только те, кто включил «Показывать 18+»."
            : "Общая лента: пишут все, читают все. Посты без отметки «Контент 4+» видят не все.",
        )}
      </p>
      <CheckBox
        checked={isTranslated === true}
        disabled={!mayTranslate}
        onCheckedChange={(isOn) => void setTranslate(isOn)}
      >
        <b className="block font-semibold">{translate("Переводить посты на мой язык")}</b>
        <span className="text-small text-muted-foreground">
          {translate(
            mayTranslate
              ? "Посты на другом языке показываются в переводе. Нажмите «перевод» под постом, чтобы увидеть оригинал. Любой пост можно перевести и через меню «⋯»."
              : "Перевод пока не настроен",
          )}
        </span>
      </CheckBox>
      <Section title={translate("Скрытые авторы")}>
        {muted_authors.length === 0 && <Note>{translate("Никого — всё видно")}</Note>}
        {muted_authors.map(({ id, username }) => (
          <Person
            key={id}
            name={username}
            onOpen={() => openProfile(id)}
            deed={translate("Вернуть")}
            onDeed={() => showAuthor(id)}
          />
        ))}
      </Section>
      {is_admin && <BanList openProfile={openProfile} />}
      <div className="grid gap-2">
        <Button
          variant="secondary"
          onClick={() => {
            // The sheet goes first, as hideWall may wait for its result and then leave the screen.
            onClose();
            void hideWall();
          }}
        >
          {translate("Скрыть Стену")}
        </Button>
        <Note>
          {translate(
            "Вкладка и строка Стены пропадут. Вернуть можно в «Профиль» → «Внешний вид» → «Разделы».",
          )}
        </Note>
      </div>
    </Sheet>
  );
}

/** Whom the administrators have banned. */
function BanList({ openProfile }: Pick<WallInfoSheetProps, "openProfile">) {
  // Null means still loading, an empty list means nobody is banned; the two show different notes.
  const [bans, setBans] = useState<readonly WallBanEntry[] | null>(null);
  useEffect(() => {
    // Cleared on unmount, so that a late answer doesn't set state on a list that is gone.
    let isHere = true;
    api.getWallBans().then(
      (found) => isHere && setBans(found),
      () => isHere && setBans([]),
    );
    return () => {
      isHere = false;
    };
  }, []);
  // Errors are caught here, so the row's button is freed either way and the entry stays when
  // lifting fails.
  const lift = async (id: string) => {
    try {
      await api.unbanWallUser(id);
      // Filters the list held at that moment rather than the one from the click, so two bans
      // lifted at the same time both disappear.
      setBans((held) => held?.filter(({ profile }) => profile.id !== id) ?? null);
    } catch {
      complain();
    }
  };
  return (
    <Section title={translate("Запреты (админ)")}>
      {!bans && <Note>{translate("Загрузка…")}</Note>}
      {bans?.length === 0 && <Note>{translate("Никому не запрещено")}</Note>}
      {bans?.map(({ profile: { id, username }, until, reason }) => {
        // A ban with an end reads "до" and the date; one without gets its wording from
        // formatBanDate(null). A reason, if given, follows after a dot.
        const end = until ? translate("до {date}", { date: formatBanDate(until) }) : formatBanDate(null);
        return (
          <Person
            key={id}
            name={username}
            hint={reason ? `${end} · ${reason}` : end}
            onOpen={() => openProfile(id)}
            deed={translate("Снять")}
            onDeed={() => lift(id)}
          />
        );
      })}
    </Section>
  );
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="grid min-w-0 gap-2">
    <h3 className="text-small font-medium text-muted-foreground">{title}</h3>
    {children}
  </section>
);

const Note = ({ children }: { children: ReactNode }) => (
  <p className="text-small text-muted-foreground">{children}</p>
);

interface PersonProps {
  name: string;
  hint?: string;
  onOpen: () => void;
  /** What the button beside the name does. */
  deed: string;
  /**
   * Returns a promise so that the row can stay busy until the deed is done.
   */
  onDeed: () => Promise<void>;
}

/**
 * Shared by hidden authors and bans: the name opens the profile, the button does the deed.
 */
function Person({ name, hint, onOpen, deed, onDeed }: PersonProps) {
  // Held per row, so waiting for one person doesn't disable the buttons of the others.
  const [isBusy, run] = useBusy();
  return (
    <div className="flex min-h-11 min-w-0 items-center gap-3">
      <button type="button" onClick={onOpen} className="press min-w-0 flex-1 text-left">
        <span className="block truncate text-row">{name}</span>
        {hint && <span className="block text-small break-words text-muted-foreground">{hint}</span>}
      </button>
      <Button size="small" variant="secondary" disabled={isBusy} onClick={() => void run(onDeed)}>
        {deed}
      </Button>
    </div>
  );
}
