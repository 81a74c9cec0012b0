/*
 * Shows nickname, "about me", aura and user name as rows of one card. Two rows copy their text and
 * the other two lead to the pages where it is changed. The record comes from the parent and may be
 * null, in which case the rows show placeholders and have no copy buttons.
 */
import { AlignLeft, AtSign, Copy, Flame, Tag } from "lucide-react";
import { useNavigate } from "react-router";
import { IconButton, MaskIcon, SettingsCard, SettingsRow } from "@/components/kit";
import { copyText } from "@/platform/files";
import { translate, useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ProfileRecord } from "@/server/api/records";
import { auraColor } from "@/stores/profile";
import { useSoftStyle } from "@/stores/theme";
import { firstLine } from "./first-line";

/**
 * Handles both outcomes, so callers needn't wait for it. The failure text is passed untranslated
 * and looked up only when it is needed; translate is used because this is no component and can't
 * call the hook.
 */
const copy = (text: string, failure: string): void =>
  void copyText(text).then(
    () => toast.success(translate("Скопировано")),
    () => toast.error(translate(failure)),
  );

function CopyButton({ label, onClick }: { label: string; onClick: () => void }) {
  // The hook may stand inside the markup because it is called at every render, before either icon
  // is chosen.
  return (
    <IconButton label={label} onClick={onClick} className="-mr-2 size-8 text-muted-foreground">
      {useSoftStyle() ? <MaskIcon name="rowCopy" size={17} /> : <Copy size={17} />}
    </IconButton>
  );
}

/** What others see of the user in words. */
export function AboutCard({ profile }: { profile: ProfileRecord | null }) {
  const t = useT();
  const navigate = useNavigate();
  // A missing record becomes an empty object, so all three values are undefined. The aura row then
  // reads "по умолчанию"; a colour without a caption reads "без подписи", and a caption is shown
  // as it is.
  const { username, aura_color: color, aura_text: caption } = profile ?? {};
  return (
    <SettingsCard>
      <SettingsRow
        icon={Tag}
        label={t("Никнейм")}
        value={username ?? "…"}
        trailing={
          username ? (
            <CopyButton
              label={t("Скопировать никнейм")}
              onClick={() => copy(username, "Не удалось скопировать никнейм")}
            />
          ) : null
        }
      />
      <SettingsRow
        icon={AlignLeft}
        label={t("О себе")}
        value={firstLine(profile) || t("Не указано")}
        onClick={() => navigate("/profile/edit")}
      />
      <SettingsRow
        icon={Flame}
        label={t("Аура")}
        value={caption || t(color ? "без подписи" : "по умолчанию")}
        trailing={
          <span
            aria-hidden
            className="size-3.5 shrink-0 rounded-pill border border-ink/15"
            style={{ background: auraColor(color) }}
          />
        }
        onClick={() => navigate("/profile/aura")}
      />
      <SettingsRow
        icon={AtSign}
        label={t("Имя пользователя")}
        value={username ? `@${username}` : "…"}
        trailing={
          username ? (
            <CopyButton
              label={t("Скопировать имя пользователя")}
              onClick={() => copy(`@${username}`, "Не удалось скопировать имя")}
            />
          ) : null
        }
      />
    </SettingsCard>
  );
}
