/*
 * Draws the blocks of a profile card: the bio, a preview of saved pictures and the facts that can
 * be copied. They keep no state of their own and work from the profile or reply handed in. A block
 * with nothing to show gives null, so its heading disappears along with it.
 */
import { Copy } from "lucide-react";
import { IconButton, SettingsCard, SettingsLabel, SettingsRow } from "@/components/kit";
import { photoCountText } from "@/components/media/saved";
import { useT } from "@/platform/i18n";
import type { ProfileRecord, SavedImagesReply } from "@/server/api/records";
import { copy, joinedOn, SavedTiles } from "./look";

/** All that the person says of themselves. */
export function Bio({ profile: { bio } }: { profile: ProfileRecord }) {
  const t = useT();
  // Covers a missing bio and an empty one.
  if (!bio) return null;
  return (
    <>
      <SettingsLabel>{t("О себе")}</SettingsLabel>
      <SettingsCard>
        <p className="px-4 py-3 text-row whitespace-pre-wrap [overflow-wrap:anywhere]">{bio}</p>
      </SettingsCard>
    </>
  );
}

interface SavedPreviewProps {
  /**
   * null as long as the answer is not there.
   */
  saved: SavedImagesReply | null;
  onOpen: () => void;
}

/** The first of the pictures that the person keeps, when there are any to see. */
export function SavedPreview({ saved, onOpen }: SavedPreviewProps) {
  const t = useT();
  // One test for two cases: still loading, and a count of 0.
  if (!saved?.count) return null;
  // The heading shows the full count, while the tiles show just the items that came: with 40 saved
  // and 5 items, it speaks of 40 above a single row of the five-column grid. A tile and the last
  // row both call the same `onOpen`.
  return (
    <>
      <SettingsLabel>
        <span className="flex-1">{t("Сохранёнки")}</span>
        {photoCountText(saved.count)}
      </SettingsLabel>
      <SettingsCard>
        <div className="grid grid-cols-5 gap-0.5">
          <SavedTiles items={saved.items} onOpen={onOpen} />
        </div>
        <SettingsRow label={t("Все сохранёнки")} onClick={onOpen} />
      </SettingsCard>
    </>
  );
}

/** What one may want to copy. */
export function Facts({ profile }: { profile: ProfileRecord }) {
  const t = useT();
  const facts = [
    ["Имя пользователя", `@${profile.username}`],
    ["ID пользователя", profile.id],
    ["Дата регистрации", joinedOn(profile)],
  ] as const;
  // A row with an empty value is skipped, so that example gives two rows. The button copies the
  // value just as it is shown, including the @ of the username.
  return (
    <>
      <SettingsLabel>{t("Информация")}</SettingsLabel>
      <SettingsCard>
        {facts.map(
          ([label, value]) =>
            value && (
              <SettingsRow
                key={label}
                label={t(label)}
                hint={value}
                trailing={
                  <IconButton
                    label={t("Скопировать: {label}", { label: t(label) })}
                    onClick={() => copy(value)}
                  >
                    <Copy size={18} />
                  </IconButton>
                }
              />
            ),
        )}
      </SettingsCard>
    </>
  );
}
