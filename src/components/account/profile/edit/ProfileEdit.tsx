/*
 * Edits the nickname and the "about me" text. The form stores only what was typed, lays it over
 * the saved record for display, and compares the two at each render to find the changes. Saving
 * needs a loaded record, a name that is long enough and at least one change, and it sends just the
 * changed fields. After a successful save the page says so and leaves; after a failure it stays,
 * with the typed text still in the fields.
 */
import { useState } from "react";
import {
  Card,
  HeaderButton,
  Input,
  Label,
  SettingsNote,
  SettingsPage,
  TextArea,
  useBusy,
} from "@/components/kit";
import { useT } from "@/platform/i18n";
import { leavePage } from "@/platform/links";
import { cutText } from "@/platform/text";
import { toast } from "@/platform/toast";
import { saveProfile, useOwnProfile } from "@/stores/profile";
import { useSoftStyle } from "@/stores/theme";
import { useFreshRecord } from "../fresh-record";
import { useLeavePage } from "../leaving";

const SHORTEST_NAME = 2;
/**
 * The keys are also the field names of Typed, so a new field starts here.
 */
const LONGEST = { username: 50, bio: 500 };
type Typed = Partial<Record<keyof typeof LONGEST, string>>;

/** Nickname and "about me". */
export default function ProfileEdit() {
  const t = useT();
  const isSoft = useSoftStyle();
  const leave = useLeavePage();
  const profile = useOwnProfile();
  useFreshRecord();
  /** A field that nobody touched follows the record, which may have been changed on another device. */
  const [typed, setTyped] = useState<Typed>({});
  const [isSaving, run] = useBusy();

  // Until the record is there both texts are empty and the fields are disabled, so nothing can be
  // typed over a record that hasn't arrived.
  const known = { username: profile?.username ?? "", bio: profile?.bio ?? "" };
  // The order matters: typed text wins. A field that was emptied holds "" and stays empty, while
  // an untouched one has no key and shows the record.
  const shown = { ...known, ...typed };
  const changes: Typed = {};
  // Compares trimmed text: with "Anna" on record, typing "Anna " is no change, and typing the old
  // name again takes the change back. Emptying a filled bio does count, because "" differs from
  // the record and only undefined means untouched.
  for (const field of ["username", "bio"] as const) {
    const text = typed[field]?.trim();
    if (text !== undefined && text !== known[field]) changes[field] = text;
  }
  // Measured without outer spaces, as it would be saved: "a " has one character and is too short.
  const isNameShort = shown.username.trim().length < SHORTEST_NAME;
  const isReady = profile !== null && !isNameShort && Object.keys(changes).length > 0;
  // Cuts at input, so neither the field nor the counter under the bio has to deal with the uncut
  // text.
  const type = (field: keyof Typed, text: string) =>
    setTyped((now) => ({ ...now, [field]: cutText(text, LONGEST[field]) }));

  const save = () =>
    run(async () => {
      // The toast and the way out come after the await, so a rejected save reaches neither.
      await saveProfile(changes);
      toast.success(t("Сохранено"));
      leave();
    }, "Не удалось сохранить");

  return (
    <SettingsPage
      title={t("Редактировать")}
      left={<HeaderButton onClick={leavePage}>{t("Отмена")}</HeaderButton>}
      right={
        <HeaderButton disabled={!isReady || isSaving} onClick={() => void save()}>
          {t(isSaving ? "Сохраняем…" : "Сохранить")}
        </HeaderButton>
      }
      className="gap-4"
    >
      <Card className="grid gap-2 p-4">
        <Label htmlFor="own-name">{t("Никнейм")}</Label>
        <Input
          id="own-name"
          value={shown.username}
          disabled={!profile}
          autoComplete="off"
          aria-describedby="own-name-hint"
          aria-invalid={profile !== null && isNameShort}
          onChange={(event) => type("username", event.target.value)}
        />
        <div id="own-name-hint" className="grid gap-1 text-small text-muted-foreground">
          {profile && isNameShort && <p className="text-destructive">{t("Никнейм короче 2 символов")}</p>}
          <p>
            {t(
              isSoft
                ? "Имя, которое видят собеседники. Логин для входа не меняется"
                : "Имя, которое видят собеседники. Логин для входа не меняется.",
            )}
          </p>
        </div>
      </Card>
      <Card className="grid gap-2 p-4">
        <Label htmlFor="own-bio">{t("О себе")}</Label>
        <TextArea
          id="own-bio"
          rows={3}
          className="min-h-24"
          value={shown.bio}
          disabled={!profile}
          placeholder={t("Например: на связи после 18:00")}
          onChange={(event) => type("bio", event.target.value)}
        />
        <div className="flex items-start justify-between gap-4 text-small text-muted-foreground">
          <p>{isSoft && t("Аватарка и обложка меняются на экране профиля — по кнопке с камерой")}</p>
          <p className="figures shrink-0">
            {shown.bio.length}/{LONGEST.bio}
          </p>
        </div>
      </Card>
      {!isSoft && (
        <SettingsNote>{t("Аватар и обложка меняются на экране профиля — по кнопке с камерой.")}</SettingsNote>
      )}
    </SettingsPage>
  );
}
