/*
 * Edits the colour and caption of the own aura, with a preview, and keeps a list of auras used
 * before. What is typed or picked, also from a saved aura, stays in local state until the header
 * button saves it and leaves the page. The animation switch and the removal of a saved aura skip
 * that state and are sent at once. Displayed values come from the local state first and the record
 * second, so a late record fills in just the untouched fields.
 */
import { X } from "lucide-react";
import { useState } from "react";
import {
  Avatar,
  Button,
  Card,
  HeaderButton,
  IconButton,
  Input,
  SettingsCard,
  SettingsLabel,
  SettingsNote,
  SettingsPage,
  SettingsSwitch,
  useBusy,
  useNextButton,
} from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { translate, useT } from "@/platform/i18n";
import { cutText } from "@/platform/text";
import { toast } from "@/platform/toast";
import type { AuraPreset } from "@/server/api/records";
import { changeProfile, DEFAULT_AURA_COLOR, saveProfile, useOwnProfile } from "@/stores/profile";
import { useSetting, writeSetting } from "@/stores/settings";
import { useFreshRecord } from "../fresh-record";
import { useLeavePage } from "../leaving";
import { cleanColor, cleanPresets, LONGEST_CAPTION, withPreset } from "./presets";
import { Swatches } from "./Swatches";

/** Switches this device at once, even when the account's setting can't be saved. */
async function animate(isOn: boolean): Promise<void> {
  // Written before the request and not taken back on a refusal: the device keeps what was chosen,
  // and the message is only about the account.
  writeSetting("aura_anim", isOn);
  const outcome = await changeProfile("aura_anim", isOn);
  if (outcome === "refused") toast.error(translate("Не удалось сохранить настройку"));
}

/** The glow around the own avatar, and its caption. */
export default function ProfileAura() {
  const t = useT();
  const leave = useLeavePage();
  const profile = useOwnProfile();
  const isAnimated = useSetting("aura_anim");
  useFreshRecord();
  /** A field that nobody touched follows the record, which may have been changed on another device. */
  const [typed, setTyped] = useState<Partial<AuraPreset>>({});
  const [isSaving, run] = useBusy();
  // An empty string counts as touched, since ?? passes over null and undefined only. A caption
  // that was cleared therefore stays empty and doesn't jump back to the record's.
  const color = typed.color ?? profile?.aura_color ?? "";
  const caption = typed.text ?? profile?.aura_text ?? "";
  // Here || is needed: an empty colour means the default one, and the preview must still have
  // something to show.
  const shownColor = cleanColor(color) || DEFAULT_AURA_COLOR;
  // Rows, keys and positions all refer to this cleaned list, which may be shorter than the
  // record's when entries become equal by cleaning.
  const presets = cleanPresets(profile?.aura_presets);
  const { place, pressedAt } = useNextButton(presets);

  // Takes the fields to change; a field left out isn't sent as the aura, but its shown value still
  // goes into the saved entry. With the record's colour "#35d07f" and only the caption "на даче"
  // typed, aura_text is sent without aura_color, and the entry put first has both.
  const save = (aura: Partial<AuraPreset>) => {
    if (!profile) return;
    const next = { color: cleanColor(aura.color ?? color), text: (aura.text ?? caption).trim() };
    // Both fields empty means going back to the default glow. The saved auras are then not sent,
    // so the reset adds no entry to them.
    const isOwn = next.color !== "" || next.text !== "";
    void run(async () => {
      await saveProfile({
        ...(aura.color !== undefined && { aura_color: next.color }),
        ...(aura.text !== undefined && { aura_text: next.text }),
        ...(isOwn && { aura_presets: withPreset(presets, next) }),
      });
      // Reached only when the save succeeded: a rejection skips both the message and leaving, so
      // the typed values are still on the page.
      toast.success(t(isOwn ? "Аура сохранена" : "Аура по умолчанию"));
      leave();
    }, "Не удалось сохранить");
  };

  return (
    <SettingsPage
      title={t("Аура")}
      right={
        <HeaderButton disabled={!profile || isSaving} onClick={() => save(typed)}>
          {t(isSaving ? "Сохраняю…" : "Готово")}
        </HeaderButton>
      }
    >
      <Card className="grid justify-items-center gap-1 px-4 pt-8 pb-5 text-center">
        <AuraAvatar active owner={{ aura_color: shownColor, aura_text: caption }} size={104}>
          <Avatar id={profile?.id} avatarUrl={profile?.avatar_url} className="size-26" />
        </AuraAvatar>
        <p className="mt-3 max-w-full text-title font-bold [overflow-wrap:anywhere]">
          {profile?.username ?? "…"}
        </p>
        <p className="max-w-full text-row text-muted-foreground [overflow-wrap:anywhere]">
          {caption.trim() || t("без подписи")}
        </p>
        {profile?.hide_online && (
          <p className="pt-2 text-small text-muted-foreground">
            {t("Включён статус «Скрыт» — собеседники не видят, что вы в сети, и ауру тоже.")}
          </p>
        )}
      </Card>
      <SettingsCard className="mt-4">
        <SettingsSwitch
          label={t("Анимация ауры")}
          hint={t(isAnimated ? "Пламя вокруг аватаров тех, кто в сети" : "Статичный ореол цвета ауры")}
          checked={isAnimated}
          onCheckedChange={(isOn) => void animate(isOn)}
        />
      </SettingsCard>
      <SettingsLabel>{t("Цвет")}</SettingsLabel>
      <Card className="p-4">
        <Swatches
          color={cleanColor(color)}
          onChoose={(chosen) => setTyped((now) => ({ ...now, color: chosen }))}
        />
      </Card>
      <SettingsLabel>{t("Значение")}</SettingsLabel>
      <Card className="grid gap-2 p-4">
        <Input
          aria-label={t("Значение")}
          value={caption}
          placeholder={t("Например: работаю, не беспокоить")}
          onChange={(event) =>
            setTyped((now) => ({ ...now, text: cutText(event.target.value, LONGEST_CAPTION) }))
          }
        />
        <div className="flex items-start justify-between gap-4 text-small text-muted-foreground">
          <p>{t("Видно при наведении на аватар и в карточке профиля")}</p>
          <p className="figures shrink-0">
            {caption.length}/{LONGEST_CAPTION}
          </p>
        </div>
      </Card>
      {presets.length > 0 && <SettingsLabel>{t("Мои ауры")}</SettingsLabel>}
      <div ref={place} tabIndex={-1}>
        {presets.length > 0 && (
          <SettingsCard>
            {presets.map((preset, index) => (
              <PresetRow
                key={`${preset.color} ${preset.text}`}
                preset={preset}
                onChoose={() => setTyped(preset)}
                // no message on a refusal: the row comes back by itself
                onRemove={() => {
                  // The place is counted in buttons, not rows: the remove button of row 0 is 1,
                  // that of row 2 is 5. Once row 2 is gone, 5 is the remove button of the row that
                  // moved up.
                  pressedAt.current = 2 * index + 1; // each row has two buttons
                  // The whole shortened list is sent. toSpliced makes a copy, so the list on
                  // display isn't altered in place.
                  void changeProfile("aura_presets", presets.toSpliced(index, 1));
                }}
              />
            ))}
          </SettingsCard>
        )}
      </div>
      <Button
        variant="secondary"
        disabled={isSaving || !(profile?.aura_color || profile?.aura_text)}
        onClick={() => save({ color: "", text: "" })}
        className="mt-6 w-full text-balance"
      >
        {t("Без своей ауры — свечение по умолчанию")}
      </Button>
      <SettingsNote>
        {t("Аура светится вокруг аватара, только пока вы в сети. Не в сети — свечения нет.")}
      </SettingsNote>
    </SettingsPage>
  );
}

/**
 * Two buttons side by side, because HTML allows no button within another. Their number and order
 * matter to the parent, which works out the position of the remove button from them; a third
 * button here would need a new sum there.
 */
function PresetRow(props: { preset: AuraPreset; onChoose: () => void; onRemove: () => void }) {
  const { color, text } = props.preset;
  const t = useT();
  return (
    <div className="flex items-center pr-2">
      <button
        type="button"
        onClick={props.onChoose}
        className="focus-inside flex min-h-[51px] min-w-0 flex-1 items-center gap-3 px-4 py-2.5 text-left text-row hover:bg-ink/4 active:bg-ink/8"
      >
        <span
          aria-hidden
          className="size-4 shrink-0 rounded-pill"
          style={{ background: color, boxShadow: `0 0 10px 2px ${color}` }}
        />
        <span className="truncate">{text || t("без подписи")}</span>
      </button>
      <IconButton label={t("Удалить ауру")} onClick={props.onRemove} className="text-muted-foreground">
        <X size={18} />
      </IconButton>
    </div>
  );
}
