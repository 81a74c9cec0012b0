/*
 * Lists the settings, each with its present value or a short hint, and leads to their pages. The
 * values come from different places: the record from the parent, the theme and quick reaction from
 * stores, and the number of saved pictures from the server. Saved pictures are the exception among
 * the rows: they open as a gallery on top of this page, and closing it counts them again.
 */
import { Bell, Globe, Heart, Images, LayoutGrid, Lock, Mic, Palette, Sticker } from "lucide-react";
import { useCallback, useEffect, useState } from "react";
import { useNavigate } from "react-router";
import { SettingsCard, SettingsRow } from "@/components/kit";
import { photoCountText, SavedGallery } from "@/components/media/saved";
import { ReactionGlyph } from "@/components/stickers/reactions";
import { currentLanguage, LANGUAGE_NAMES, useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { getMicSettings } from "@/stores/recorder";
import { useQuickReaction } from "@/stores/settings";
import { useChosenTheme } from "@/stores/theme";

/**
 * Looked up with two fallbacks: a missing record or setting counts as "all", and a value without
 * an entry here also gets the text for "all".
 */
const SEEN_BY = { all: "все", selected: "избранные", none: "только вы" };

/** How many pictures the user keeps; null until somebody could count them. */
function useSavedCount(): [count: number | null, recount: () => void] {
  const [count, setCount] = useState<number | null>(null);
  // A failed request leaves the count as it was: null after the first try, which shows as "…", or
  // the previous number after a later one. A reply without a count is taken as 0.
  const recount = useCallback(() => {
    api.listSavedImages(null, 1).then(
      (reply) => setCount(reply.count ?? 0),
      () => {}, // no number says more than a wrong one
    );
  }, []);
  // Can be passed as the effect itself because it returns nothing. Its identity never changes, so
  // the effect runs only when the list is mounted.
  useEffect(recount, [recount]);
  return [count, recount];
}

export function SettingsList({ profile }: { profile: ProfileRecord | null }) {
  const t = useT();
  const navigate = useNavigate();
  const quickReaction = useQuickReaction();
  // Names of built-in themes are translated; the name of any other theme is shown as it is.
  const theme = useChosenTheme();
  const [savedCount, recount] = useSavedCount();
  // The gallery also needs the record for its id, so a tap before that has arrived shows it only
  // once the record is there.
  const [isGalleryOpen, setGalleryOpen] = useState(false);
  // Returns a handler instead of navigating, so it can be called with the path while the rows
  // render.
  const open = (path: string) => () => navigate(path);
  return (
    <SettingsCard>
      <SettingsRow
        icon={Images}
        label={t("Сохранёнки")}
        hint={t("Видят: {who}", { who: t(SEEN_BY[profile?.saved_visibility ?? "all"] ?? SEEN_BY.all) })}
        value={savedCount === null ? "…" : photoCountText(savedCount)}
        onClick={() => setGalleryOpen(true)}
      />
      <SettingsRow
        icon={Bell}
        label={t("Уведомления")}
        value={profile?.notify_sound?.name ?? t("Обычный звук")}
        onClick={open("/profile/notifications")}
      />
      <SettingsRow
        icon={Heart}
        label={t("Быстрая реакция")}
        hint={t("Ставится двойным тапом по сообщению")}
        value={<ReactionGlyph pick={quickReaction} size={22} />}
        onClick={open("/profile/reactions")}
      />
      <SettingsRow
        icon={Mic}
        label={t("Микрофон")}
        hint={t(getMicSettings().noiseSuppression ? "Шумоподавление включено" : "Шумоподавление выключено")}
        onClick={open("/profile/microphone")}
      />
      <SettingsRow
        icon={Sticker}
        label={t("Стикерпаки")}
        hint={t("Свои наборы и добавление по ссылке")}
        onClick={open("/profile/stickerpacks")}
      />
      <SettingsRow
        icon={LayoutGrid}
        label={t("Мини-приложения")}
        hint={t("Приложения ботов внутри OVK")}
        onClick={open("/profile/apps")}
      />
      <SettingsRow icon={Lock} label={t("Конфиденциальность")} onClick={open("/profile/privacy")} />
      <SettingsRow
        icon={Palette}
        label={t("Внешний вид")}
        value={theme.builtin ? t(theme.name) : theme.name}
        onClick={open("/profile/appearance")}
      />
      <SettingsRow
        icon={Globe}
        label={t("Язык")}
        value={LANGUAGE_NAMES[currentLanguage()]}
        onClick={open("/profile/language")}
      />
      {isGalleryOpen && profile && (
        <SavedGallery
          own
          profileId={profile.id}
          onClose={() => {
            setGalleryOpen(false);
            // Pictures may have been added or removed in the gallery. The old number stays in the
            // row until the reply comes.
            recount();
          }}
        />
      )}
    </SettingsCard>
  );
}
