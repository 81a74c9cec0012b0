/*
 * Draws the profile card in its plain style: cover, head, a wrapping row of actions, then the
 * details. It loads and keeps nothing itself; the data and the callbacks come ready from the
 * parent through LookProps. Muting, sharing, reporting and the saved pictures open as sheets over
 * the card: a button only passes the sheet's kind to open(), and the parent draws it.
 */
import {
  AppWindow,
  Ban,
  Bell,
  BellOff,
  Flag,
  type LucideIcon,
  MessageCircle,
  Phone,
  Share,
} from "lucide-react";
import { Vibometer } from "@/components/community/vibe";
import { Avatar, CachedImage, classes } from "@/components/kit";
import { AuraAvatar, DEFAULT_AURA_COLOR } from "@/components/people/aura";
import { PetCard } from "@/components/pets/card";
import { useT } from "@/platform/i18n";
import { mediaUrl } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { isChatMuted } from "@/stores/chats";
import { AvatarZoom } from "./AvatarZoom";
import { type LookProps, statusOf } from "./look";
import { Bio, Facts, SavedPreview } from "./sections";

/**
 * Goes with size-26 on the Avatar in Head: at Tailwind's usual step of 4 px, 26 steps make 104 px.
 * Change both together, or the aura no longer fits the picture.
 */
const AVATAR_PX = 104;

interface ActionProps {
  icon: LucideIcon;
  label: string;
  onClick: () => void;
  disabled?: boolean;
  /**
   * The keys of TONES are the allowed values, so a new tone needs only an entry there. Left out,
   * it is "quiet".
   */
  tone?: keyof typeof TONES;
}

/**
 * Class names are written out in full because Tailwind finds them by scanning the source; names
 * joined from pieces would get no styles.
 */
const TONES = {
  quiet: "bg-surface-4 hover:bg-surface-4/75",
  primary: "bg-primary text-primary-foreground hover:bg-primary/90",
  accent: "bg-accent text-accent-foreground hover:bg-accent/85",
};

/** Its label shows where there is room; else it is the button's name and what a pointer tells. */
const Action = ({ icon: Icon, label, tone = "quiet", ...props }: ActionProps) => (
  <button
    type="button"
    title={label}
    aria-label={label}
    {...props}
    className={classes(
      "press touch-area inline-flex h-11 min-w-11 flex-1 items-center justify-center gap-2 rounded-control px-3 text-small font-semibold disabled:opacity-50 wide:flex-none",
      TONES[tone],
    )}
  >
    <Icon size={19} aria-hidden className="shrink-0" />
    <span className="hidden wide:inline">{label}</span>
  </button>
);

/**
 * AuraTip shows its caption only on devices that can hover; this row shows the text on the others
 * too. The dot fades to 45% while the person is not online.
 */
function Aura({ profile: { aura_text, aura_color, is_online } }: { profile: ProfileRecord }) {
  // Without a text the whole row goes, even if a colour is set.
  if (!aura_text) return null;
  return (
    <p className="flex items-center gap-1.5 text-small">
      <span
        className="size-2.5 shrink-0 rounded-pill"
        style={{ background: aura_color || DEFAULT_AURA_COLOR, opacity: is_online ? 1 : 0.45 }}
      />
      <span className="truncate">{aura_text}</span>
    </p>
  );
}

/**
 * The aura is active only when is_online is exactly true, so an absent flag counts as offline. The
 * last row takes the first line of the trimmed bio: "\n Hi\nall" gives "Hi", while an empty or
 * blank bio gives the "no status" text.
 */
function Head({ profile }: { profile: ProfileRecord }) {
  const t = useT();
  return (
    <div className="flex items-center gap-4 px-5 pt-5 pr-14">
      <AvatarZoom url={profile.avatar_url} name={profile.username}>
        <AuraAvatar active={profile.is_online === true} owner={profile} size={AVATAR_PX}>
          <Avatar id={profile.id} avatarUrl={profile.avatar_url} className="size-26" />
        </AuraAvatar>
      </AvatarZoom>
      <div className="grid min-w-0 flex-1 gap-1">
        <p className="text-title font-semibold [overflow-wrap:anywhere]">{profile.username}</p>
        <p className={classes("text-small", profile.is_online ? "text-success" : "text-muted-foreground")}>
          {statusOf(profile)}
        </p>
        <Aura profile={profile} />
        <p className="line-clamp-2 text-small text-muted-foreground">
          {profile.bio?.trim().split("\n")[0] || t("Статус не указан")}
        </p>
      </div>
    </div>
  );
}

/**
 * The actions depend on the person and on where the card was opened: the app button needs a bot
 * with an app address, the call button needs onCall, and the mute button needs chatId. Bots get no
 * vibe meter and no pet.
 */
export function PlainLook({
  profile,
  saved,
  blocking,
  muteState,
  chatId,
  isOpening,
  write,
  ...props
}: LookProps) {
  const t = useT();
  // The parent has already wrapped onCall so that it closes the card first. It is undefined where
  // the caller offers no call, and that hides the button.
  const { onCall, open } = props;
  const isMuted = isChatMuted(muteState);
  // Null disables the block button, whose label then reads as it does for false; true turns the
  // label to unblocking.
  const { isBlocked } = blocking;
  return (
    <div className="pb-6">
      {profile.cover_url && <CachedImage src={mediaUrl(profile.cover_url)} className="h-36 w-full" />}
      <Head profile={profile} />
      <div className="flex flex-wrap gap-2 px-5 py-5">
        <Action
          icon={MessageCircle}
          tone="primary"
          label={t(isOpening ? "Открываю…" : profile.is_bot ? "Начать" : "Написать")}
          disabled={isOpening}
          onClick={write}
        />
        {profile.is_bot && profile.webapp_url && (
          <Action icon={AppWindow} label={profile.webapp_title || t("Приложение")} onClick={props.openApp} />
        )}
        {onCall && <Action icon={Phone} tone="primary" label={t("Позвонить")} onClick={onCall} />}
        {chatId && (
          <Action
            icon={isMuted ? BellOff : Bell}
            label={t(isMuted ? "Без звука" : "Уведомления")}
            onClick={() => open({ kind: "mute" })}
          />
        )}
        <Action icon={Share} label={t("Поделиться")} onClick={() => open({ kind: "share" })} />
        <Action icon={Flag} label={t("Пожаловаться")} onClick={() => open({ kind: "report" })} />
        <Action
          icon={Ban}
          tone="accent"
          label={t(isBlocked ? "Разблокировать" : "Заблокировать")}
          disabled={isBlocked === null}
          onClick={blocking.toggle}
        />
      </div>
      <div className="px-4">
        {!profile.is_bot && (
          <div className="grid gap-4 pb-5">
            <Vibometer profileId={profile.id} username={profile.username} initial={profile.vibe} />
            <PetCard profileId={profile.id} />
          </div>
        )}
        <Bio profile={profile} />
        <SavedPreview saved={saved} onOpen={() => open({ kind: "saved" })} />
        <Facts profile={profile} />
      </div>
    </div>
  );
}
