/*
 * Draws the profile card in its soft style: a centred head that overlaps the cover, a row of round
 * actions, then cards with the details. The parent places SoftHeader separately from SoftLook, so
 * the way back is there even while the profile loads. Data and callbacks come through LookProps,
 * and the sheets are drawn by the parent once open() gets their kind. Blocking and a bot's app sit
 * in the menu at the end of the row.
 */
import { AppWindow, Bell, BellOff } from "lucide-react";
import type { ReactNode } from "react";
import { Vibometer } from "@/components/community/vibe";
import {
  Avatar,
  BackButton,
  CachedImage,
  HeaderIconButton,
  type IconName,
  MaskIcon,
  Menu,
  MenuItem,
  SettingsCard,
  SettingsLabel,
  SettingsRow,
} from "@/components/kit";
import { ProfileMediaStrip } from "@/components/media/gallery";
import { photoCountText } from "@/components/media/saved";
import { AuraAvatar } from "@/components/people/aura";
import { PetCard } from "@/components/pets/card";
import { useT } from "@/platform/i18n";
import { mediaUrl } from "@/server/api";
import { isChatMuted } from "@/stores/chats";
import { AvatarZoom } from "./AvatarZoom";
import { copy, joinedOn, type LookProps, SavedTiles, statusOf } from "./look";

/**
 * Goes with size-24.5 on the Avatar below: at Tailwind's usual step of 4 px, 24.5 steps make 98
 * px.
 */
const AVATAR_PX = 98;
/**
 * Fills one row of the three-column grid below; change the two together.
 */
const SHOWN_IMAGES = 3;

/** Floats over the cover. */
export function SoftHeader({ onBack, onShare }: { onBack: () => void; onShare?: () => void }) {
  // The negative margin lets the content start beneath the bar. It takes back --sat plus 55 px:
  // the paddings are --sat plus 12 px above and 12 px below, which leaves 31 px for the buttons,
  // so a change to either belongs in the margin too. Pointers pass through the bar except on its
  // direct children, so what lies between the buttons can still be tapped.
  const t = useT();
  return (
    <div className="pointer-events-none sticky top-0 z-10 -mb-[calc(var(--sat)+55px)] flex justify-between px-4 pt-[calc(var(--sat)+12px)] pb-3 [&>*]:pointer-events-auto">
      <BackButton onBack={onBack} />
      {onShare && (
        <HeaderIconButton label={t("Поделиться профилем")} onClick={onShare}>
          <MaskIcon name="share" size={[14, 17]} />
        </HeaderIconButton>
      )}
    </div>
  );
}

/**
 * Shared with the menu's trigger, which is a button of its own but stands in the same row as the
 * Actions.
 */
const ACTION_LOOK =
  "press flex min-w-fit flex-1 flex-col items-center gap-1.5 rounded-[14px] px-[0.2em] py-2 text-tiny font-medium disabled:opacity-50";

interface ActionProps {
  /**
   * A string is taken for the name of a mask icon; any other node is drawn as it is. Plain text
   * therefore cannot be passed as a node.
   */
  icon: IconName | ReactNode;
  label: string;
  onClick?: () => void;
  disabled?: boolean;
}

/**
 * What remains in props is onClick and disabled, which go straight to the button. The visible
 * label also serves as its name, so there is no aria-label.
 */
function Action({ icon, label, ...props }: ActionProps) {
  return (
    <button type="button" {...props} className={ACTION_LOOK}>
      <span className="plate grid size-11 place-items-center rounded-pill">
        {typeof icon === "string" ? <MaskIcon name={icon as IconName} size={20} /> : icon}
      </span>
      <span className="whitespace-nowrap">{label}</span>
    </button>
  );
}

/**
 * With onCopy the whole row is a button; without it, a plain block that takes no focus. The value
 * keeps its line breaks, which matters for a bio of several lines.
 */
function Info({ label, value, onCopy }: { label: string; value: string; onCopy?: () => void }) {
  // Spans set as blocks, not paragraphs, because the same content may sit in a button, where HTML
  // allows no paragraphs.
  const text = (
    <>
      <span className="block text-small text-muted-foreground">{label}</span>
      <span className="block text-row whitespace-pre-wrap [overflow-wrap:anywhere]">{value}</span>
    </>
  );
  // Both forms take these classes, so rows line up whether or not they can be copied.
  const look = "block w-full px-4 py-2.5 text-left";
  if (!onCopy) return <div className={look}>{text}</div>;
  return (
    <button type="button" onClick={onCopy} className={`focus-inside hover:bg-ink/4 active:bg-ink/8 ${look}`}>
      {text}
    </button>
  );
}

/**
 * onSearch does two things here: it adds the search button, and it makes the write button close
 * the card instead of calling write. The saved pictures need a count above zero, so the block is
 * absent both before they load and when there are none. The media strip needs a chatId and a
 * person who is not a bot.
 */
export function SoftLook(props: LookProps) {
  // In the menu, a null blocking.isBlocked disables the item, which meanwhile reads
  // "Заблокировать" and has danger set, just as for false.
  const { profile, saved, blocking, muteState, chatId, isOpening, open } = props;
  const t = useT();
  const isMuted = isChatMuted(muteState);
  // An empty result leaves the row out.
  const joined = joinedOn(profile);
  // A key for t(), not yet the shown text. Opening comes before the kind of profile: a bot reads
  // "Открываю…" while its chat opens and "Начать" otherwise.
  const writeLabel = isOpening ? "Открываю…" : profile.is_bot ? "Начать" : "написать";
  return (
    <div className="pb-8">
      {profile.cover_url ? (
        <CachedImage src={mediaUrl(profile.cover_url)} className="h-44 w-full" />
      ) : (
        <div className="h-28 bg-accent-soft" />
      )}
      <div className="grid justify-items-center px-4 text-center">
        <div className="-mt-12">
          <AvatarZoom url={profile.avatar_url} name={profile.username}>
            <AuraAvatar active={profile.is_online === true} owner={profile} size={AVATAR_PX}>
              <Avatar id={profile.id} avatarUrl={profile.avatar_url} className="size-24.5" />
            </AuraAvatar>
          </AvatarZoom>
        </div>
        <p className="mt-3 text-large font-bold [overflow-wrap:anywhere]">{profile.username}</p>
        <p className="text-row text-muted-foreground">{statusOf(profile)}</p>
      </div>
      <div className="mx-auto flex max-w-md flex-wrap justify-center px-3 pt-4 pb-5">
        {/* opened from the chat itself: closing the card leads back there */}
        <Action
          icon="navChat"
          label={t(writeLabel)}
          disabled={isOpening}
          onClick={props.onSearch ? props.onClose : props.write}
        />
        {props.onCall && <Action icon="actCall" label={t("позвонить")} onClick={props.onCall} />}
        {props.onSearch && <Action icon="actSearch" label={t("поиск")} onClick={props.onSearch} />}
        {chatId && (
          <Action
            icon={isMuted ? <BellOff size={20} /> : <Bell size={20} />}
            label={t(isMuted ? "без звука" : "звук")}
            onClick={() => open({ kind: "mute" })}
          />
        )}
        <Action icon="actReport" label={t("жалоба")} onClick={() => open({ kind: "report" })} />
        <Menu
          trigger={
            <button type="button" className={ACTION_LOOK}>
              <span className="plate grid size-11 place-items-center rounded-pill">
                <MaskIcon name="actMore" size={20} />
              </span>
              {t("ещё")}
            </button>
          }
        >
          {profile.is_bot && profile.webapp_url && (
            <MenuItem icon={<AppWindow size={19} />} onSelect={props.openApp}>
              {profile.webapp_title || t("Приложение")}
            </MenuItem>
          )}
          <MenuItem
            icon={<MaskIcon name="actBlock" size={19} />}
            danger={!blocking.isBlocked}
            disabled={blocking.isBlocked === null}
            onSelect={blocking.toggle}
          >
            {t(blocking.isBlocked ? "Разблокировать" : "Заблокировать")}
          </MenuItem>
        </Menu>
      </div>
      <div className="grid gap-4 px-4">
        <SettingsCard>
          <Info
            label={t("имя пользователя")}
            value={`@${profile.username}`}
            onCopy={() => copy(`@${profile.username}`)}
          />
          {profile.bio && <Info label={t("о себе")} value={profile.bio} />}
          {joined && <Info label={t("дата регистрации")} value={joined} />}
          <Info label="ID" value={profile.id} onCopy={() => copy(profile.id)} />
        </SettingsCard>
        {!profile.is_bot && (
          <Vibometer profileId={profile.id} username={profile.username} initial={profile.vibe} />
        )}
        {!profile.is_bot && <PetCard profileId={profile.id} />}
        {Boolean(saved?.count) && saved && (
          <div>
            <SettingsLabel>
              <span className="flex-1">{t("сохранёнки")}</span>
              {photoCountText(saved.count ?? 0)}
            </SettingsLabel>
            <SettingsCard>
              <div className="grid grid-cols-3 gap-0.5">
                <SavedTiles
                  items={saved.items.slice(0, SHOWN_IMAGES)}
                  onOpen={() => open({ kind: "saved" })}
                />
              </div>
              <SettingsRow label={t("все сохранёнки")} onClick={() => open({ kind: "saved" })} />
            </SettingsCard>
          </div>
        )}
        {chatId && !profile.is_bot && (
          <ProfileMediaStrip chatId={chatId} onOpenAll={(tab) => open({ kind: "media", tab })} />
        )}
      </div>
    </div>
  );
}
