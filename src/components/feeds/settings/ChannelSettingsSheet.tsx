/*
 * Shows a channel's settings sheet, with its contents chosen by the user's role. Visitors see the
 * description and can share; those with a role can also mute and set a wallpaper; managers can
 * change the picture and the sound; the owner gets the form, the admin list and deletion in place
 * of the leave button. The rows call the functions of ./changes, which patch the feed's channel
 * record, and as the sheet is subscribed to that record, the outcome comes back as a new channel
 * prop.
 */
import { Bell, BellOff, Image, Music2, Radio, Share2, Trash2 } from "lucide-react";
import { useState } from "react";
import { Button, SettingsCard, SettingsRow, Sheet, Switch, useBusy } from "@/components/kit";
import { ChatPickerSheet } from "@/components/sharing/chat-picker";
import { SoundPicker } from "@/components/stickers/sounds";
import { plural, translate } from "@/platform/i18n";
import { channelShareText } from "@/platform/links";
import { useStore } from "@/platform/store";
import type { ChannelRecord } from "@/server/api/records";
import type { Feed } from "@/stores/feeds";
import { Admins } from "./Admins";
import { deleteChannel, leaveChannel, setMuted, setSound, shareOutside } from "./changes";
import { OwnerForm } from "./OwnerForm";
import { Picture } from "./Picture";

export interface ChannelSettingsSheetProps {
  feed: Feed;
  /** Missing until the wallpaper is known. */
  openWallpaper?: () => void;
  /**
   * Called after a confirmed and successful deletion, in place of onClose.
   */
  onDeleted: () => void;
  onClose: () => void;
}

/** What a channel is, and what this user may change of it. */
export default function ChannelSettingsSheet(props: ChannelSettingsSheetProps) {
  // Subscribing here lets Settings count on a record being there; until there is one, nothing is
  // drawn.
  const channel = useStore(props.feed.channel);
  return channel && <Settings {...props} channel={channel} />;
}

interface SettingsProps extends ChannelSettingsSheetProps {
  channel: ChannelRecord;
}

/**
 * The role decides each part: "owner" makes both flags true, "admin" only isManager, and a missing
 * role hides the mute and wallpaper rows.
 */
function Settings({ feed, channel, openWallpaper, onDeleted, onClose }: SettingsProps) {
  const { name, username, description, subscribers_count = 0, my_role } = channel;
  const isOwner = my_role === "owner";
  const isManager = isOwner || my_role === "admin";
  const [isSharing, setSharing] = useState(false);
  // Shared by leaving and deleting, of which only one button is drawn at a time.
  const [isBusy, run] = useBusy();
  const readers = plural(subscribers_count, "{n} подписчик", "{n} подписчика", "{n} подписчиков");
  // The sheet stays open when leaving fails, so that the user can try again.
  const leave = async () => {
    if (await leaveChannel(feed)) onClose();
  };
  // Also stays open when the user declines the confirmation, since deleteChannel then gives false.
  const remove = async () => {
    if (await deleteChannel(feed)) onDeleted();
  };
  return (
    <Sheet title={name} icon={Radio} onClose={onClose} className="[--sheet-most:85dvh]">
      <Picture feed={feed} channel={channel} mayChange={isManager} />
      {!isOwner && description && <p className="text-row wrap-anywhere whitespace-pre-wrap">{description}</p>}
      <p className="text-small text-muted-foreground">
        {readers}
        {username && ` · @${username}`}
      </p>
      <SettingsCard className="bg-surface-3 shadow-none">
        <SettingsRow icon={Share2} label={translate("Поделиться каналом")} onClick={() => setSharing(true)} />
        {my_role && <MuteRow feed={feed} isMuted={channel.muted === true} />}
        {my_role && openWallpaper && (
          <SettingsRow
            icon={Image}
            label={translate("Обои")}
            hint={translate(
              isManager
                ? "Фото, gif или видео — для всех подписчиков или только у вас"
                : "Фото, gif или видео — только у вас",
            )}
            onClick={openWallpaper}
          />
        )}
        {isManager && <SoundRow feed={feed} channel={channel} />}
      </SettingsCard>
      {isOwner ? (
        <>
          <OwnerForm feed={feed} channel={channel} />
          <Admins feed={feed} />
          <Button variant="destructive" disabled={isBusy} onClick={() => void run(remove)}>
            <Trash2 size={18} />
            {translate("Удалить канал")}
          </Button>
        </>
      ) : (
        <Button variant="secondary" disabled={isBusy} onClick={() => void run(leave)}>
          {translate("Отписаться")}
        </Button>
      )}
      <ChatPickerSheet
        open={isSharing}
        title={translate("Поделиться каналом")}
        text={channelShareText(channel)}
        onClose={() => setSharing(false)}
        onShareOutside={() => void shareOutside(channel)}
      />
    </Sheet>
  );
}

/**
 * The switch shows the opposite of muted: checked means notifications are on, so turning it off
 * calls setMuted with true.
 */
function MuteRow({ feed, isMuted }: { feed: Feed; isMuted: boolean }) {
  // Kept apart from the sheet's own busy state. The switch is disabled during a request because
  // setMuted undoes a failure by inverting its value, which overlapping calls would upset.
  const [isBusy, run] = useBusy();
  const label = translate("Уведомления");
  return (
    <SettingsRow
      icon={isMuted ? BellOff : Bell}
      label={label}
      hint={translate(isMuted ? "Выключены — посты приходят без звука и пуша" : "Включены")}
      trailing={
        <Switch
          aria-label={label}
          checked={!isMuted}
          disabled={isBusy}
          onCheckedChange={() => void run(() => setMuted(feed, !isMuted))}
        />
      }
    />
  );
}

/**
 * Without a sound of its own the channel shows the hint for the usual one, and the picker gets no
 * current id.
 */
function SoundRow({ feed, channel: { notify_sound } }: Pick<SettingsProps, "feed" | "channel">) {
  const [isChoosing, setChoosing] = useState(false);
  const title = translate("Звук уведомлений канала");
  return (
    <>
      <SettingsRow
        icon={Music2}
        label={title}
        hint={notify_sound?.name ?? translate("Обычный — выбери свой, его услышат подписчики")}
        onClick={() => setChoosing(true)}
      />
      {isChoosing && (
        <SoundPicker
          title={title}
          current={notify_sound?.id}
          none={translate("Обычный звук")}
          onClose={() => setChoosing(false)}
          onPick={(sound) => {
            // Closes the picker without waiting for the server: setSound patches the record at
            // once, so the row names the new sound right away and goes back if saving fails.
            setChoosing(false);
            void setSound(feed, sound);
          }}
        />
      )}
    </>
  );
}
