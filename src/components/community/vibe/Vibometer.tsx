/*
 * Card that shows a person's score, its level and the progress on that level, with the actions the
 * viewer has. The score and the permissions come from useVibe; the level is worked out from the
 * score on each render. Another person's card can offer a raise and, if permitted, the sheet for
 * adjusting, which reports its new score back into the same state. The own card links to the
 * history instead.
 */
import { Check, ShieldCheck, Sparkles } from "lucide-react";
import { useState } from "react";
import { asTextColor, Button, CheckBox, SettingsCard, SettingsRow } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { lazySheet } from "@/platform/lazy";
import { navigate } from "@/platform/links";
import { useVibeLevels, vibeLevelFor } from "@/stores/vibe";
import { useVibe } from "./state";
import { colorOf, LevelBar } from "./VibeBar";

/**
 * A dynamic import keeps the sheet's code apart from the widget's; it is rendered only once the
 * adjusting row has been tapped.
 */
const VibeAdjustDialog = lazySheet(() => import("./VibeAdjustDialog"));

interface VibometerProps {
  profileId: string;
  username?: string;
  /** The user's own. */
  own?: boolean;
  /** As the profile's record has it. */
  initial?: number;
}

/** The key drops all state for another person: a late answer would show the wrong score. */
export default function Vibometer(props: VibometerProps) {
  return <Widget key={props.profileId} {...props} />;
}

/**
 * Voting and adjusting are drawn only when `own` is false. The raise button also stays while a
 * raise runs, because canVote turns false at the tap and the button would otherwise vanish instead
 * of being disabled.
 */
function Widget({ profileId, username = "", own = false, initial }: VibometerProps) {
  const t = useT();
  const state = useVibe(profileId, own, initial);
  // Read at the moment of the tap and passed to raise; the check box is disabled until that
  // request ends.
  const [isAnonymous, setAnonymous] = useState(false);
  const [isAdjusting, setAdjusting] = useState(false);
  // An unknown score is looked up as 0 so that there is a level to read from, while the number
  // shows "…" and the bar gets null.
  const info = vibeLevelFor(state.vibe ?? 0, useVibeLevels());
  const color = colorOf(info);
  // Without a level there is no colour, and undefined passes through here, so the number keeps the
  // colour it inherits.
  const textColor = color && asTextColor(color);
  return (
    <SettingsCard>
      <div className="grid gap-2.5 px-4 py-3.5">
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <Sparkles size={20} aria-hidden className="shrink-0 text-primary" />
          <span className="text-row">{t("Вайбометр")}</span>
          {info.level && (
            <span
              className="min-w-0 truncate rounded-pill px-2 py-0.5 text-tiny font-semibold"
              style={{ color: textColor, background: `color-mix(in srgb, ${color} 16%, transparent)` }}
            >
              {t(info.level.name)}
            </span>
          )}
          <span className="figures ml-auto text-title font-semibold" style={{ color: textColor }}>
            {state.vibe ?? "…"}
          </span>
        </div>
        <LevelBar info={state.vibe === null ? null : info} />
        {!own && state.voted && (
          <p className="flex items-center gap-1.5 text-small text-muted-foreground">
            <Check size={16} aria-hidden />
            {t("Вы подняли вайб")}
          </p>
        )}
        {!own && !state.voted && (state.canVote || state.isRaising) && (
          <div className="grid gap-1.5 pt-1">
            <Button disabled={state.isRaising} onClick={() => void state.raise(isAnonymous)}>
              {t("Поднять вайб +1")}
            </Button>
            <CheckBox
              checked={isAnonymous}
              onCheckedChange={setAnonymous}
              disabled={state.isRaising}
              className="text-small text-muted-foreground"
            >
              {t("Анонимно — без моего имени в уведомлении")}
            </CheckBox>
          </div>
        )}
      </div>
      {own && (
        <SettingsRow label={t("Кто поднимал вайб и за что")} onClick={() => navigate("/profile/vibe")} />
      )}
      {!own && state.canAdjust && (
        <SettingsRow
          icon={ShieldCheck}
          label={t("Начислить или снять вайб")}
          trailing={null}
          onClick={() => setAdjusting(true)}
        />
      )}
      {isAdjusting && (
        <VibeAdjustDialog
          profileId={profileId}
          username={username}
          onClose={() => setAdjusting(false)}
          onDone={state.setVibe}
        />
      )}
    </SettingsCard>
  );
}
