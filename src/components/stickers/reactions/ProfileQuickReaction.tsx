/*
 * Settings page for the quick reaction: the card on top shows the current choice, the picker below
 * stores a new one at once, without a save button. Both read the same setting, so a pick redraws
 * the card and moves the mark in the picker. The way back depends on the state with which the page
 * was opened.
 */
import { useLocation, useNavigate } from "react-router";
import { renderInlineEmoji } from "@/components/content/emoji";
import { SettingsCard, SettingsLabel, SettingsNote, SettingsPage } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { reactionLabel, setQuickReaction, useQuickReaction } from "@/stores/settings";
import { ReactionGlyph } from "./ReactionGlyph";
import { ReactionPicker } from "./ReactionPicker";
import type { ReturnTarget } from "./ReactionSheet";

/** Chooses what a double tap on a message puts. */
export default function ProfileQuickReaction() {
  const t = useT();
  const navigate = useNavigate();
  // The state is null when nothing was passed along. The cast checks nothing at run time, so the
  // shape must match what ReactionSheet sends.
  const returnTo = (useLocation().state as { returnTo?: ReturnTarget } | null)?.returnTo;
  const quick = useQuickReaction();
  // Stays undefined without a target, and the page then gets no handler of its own. `replace` puts
  // the old screen in place of this page's history entry, so going back from there doesn't land
  // here again.
  const leave = returnTo && (() => navigate(returnTo.path, { state: returnTo.state, replace: true }));
  return (
    <SettingsPage title={t("Быстрая реакция")} onBack={leave}>
      <SettingsCard>
        <div className="flex items-center gap-3 p-4">
          <span className="grid size-[52px] shrink-0 place-items-center rounded-pill bg-accent-soft">
            <ReactionGlyph pick={quick} size={30} />
          </span>
          <span className="grid gap-0.5">
            <span className="text-row font-semibold">{t("Двойной тап по сообщению")}</span>
            <span className="text-small text-muted-foreground">
              {renderInlineEmoji(t(reactionLabel(quick)), "")}
            </span>
          </span>
        </div>
      </SettingsCard>
      <SettingsLabel>{t("Выберите реакцию")}</SettingsLabel>
      <SettingsCard>
        <div className="p-4">
          <ReactionPicker selectedKey={quick.key} onPick={(_, pick) => setQuickReaction(pick)} />
        </div>
      </SettingsCard>
      <SettingsNote>
        {t(
          "Второй тап по тому же сообщению ставит её, повторный двойной тап — снимает. Остальные реакции — в меню сообщения.",
        )}
      </SettingsNote>
    </SettingsPage>
  );
}
