/*
 * Draws the top of a feed: picture, title, subtitle, a way back and, for a channel's owner, a
 * settings button. `Header` reads the channel's live record from the feed's store and picks one of
 * two layouts by `isSoft`. Both layouts share `Picture` and the subtitle, and both open the
 * information through `onInfo`. The Wall ignores the channel record for its picture, subtitle and
 * ownership, and takes its subtitle from `wallState` instead.
 */
import { Radio, Settings } from "lucide-react";
import { useState } from "react";
import { BackButton, CachedMediaImage, IconButton, MaskIcon, useGlassHeaderHeight } from "@/components/kit";
import { plural, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { mediaUrl } from "@/server/api";
import { wallState } from "@/stores/chats";
import type { Feed } from "@/stores/feeds";

interface HeaderProps {
  feed: Feed;
  title: string;
  isSoft: boolean;
  onBack?: () => void;
  /** Opens the feed's information; missing until that is loaded. */
  onInfo?: () => void;
}

function Picture({ feed, className }: { feed: Feed; className: string }) {
  // Read for the Wall too, though it isn't used there: a hook has to run on every render, so
  // `isWall` is tested only afterwards.
  const address = useStore(feed.channel, (channel) => channel?.avatar_url);
  const box = `shrink-0 rounded-avatar ${className}`;
  // A channel whose record isn't there yet has no address either, and shows the icon until it has
  // one.
  if (address && !feed.isWall)
    return <CachedMediaImage src={mediaUrl(address)} alt="" className={`${box} object-cover`} />;
  return (
    <span className={`grid place-items-center bg-surface-4 ${box}`}>
      {feed.isWall ? <MaskIcon name="wallHead" size={22} /> : <Radio size={20} aria-hidden />}
    </span>
  );
}

/**
 * The order of the cases matters. The Wall is answered before its record is looked at, and a
 * channel without a record gets a bare word instead of a false count of zero. All hooks stand
 * above the first return, so their order stays the same when the record arrives.
 */
function useSubtitle({ isWall, channel }: Feed): string {
  const t = useT();
  const isAdmin = useStore(wallState, (wall) => wall?.is_admin === true);
  const record = useStore(channel);
  if (isWall) return t(isAdmin ? "Общая лента · вы админ" : "Общая лента — пишут все");
  if (!record) return t("Канал");
  const { subscribers_count = 0, username } = record;
  const readers = plural(subscribers_count, "{n} подписчик", "{n} подписчика", "{n} подписчиков");
  return username ? `${readers} · @${username}` : readers;
}

/** Glass with pills on soft narrow screens, else a bar above the posts. */
export function Header({ feed, title, isSoft, onBack, onInfo }: HeaderProps) {
  // State and not a ref: setting it renders again, so the hook below receives the mounted element.
  // Only the soft layout passes `setHeader`; in the other one the value is null.
  const [header, setHeader] = useState<HTMLElement | null>(null);
  useGlassHeaderHeight(header, isSoft);
  const t = useT();
  const subtitle = useSubtitle(feed);
  // An admin gets no button here, but can still reach the same information by pressing the title.
  const isOwner = useStore(feed.channel, (channel) => !feed.isWall && channel?.my_role === "owner");
  // `false` for everybody else: React draws nothing for it, and `settings || balance` can fall
  // through to the spacer.
  const settings = isOwner && (
    <IconButton
      label={t("Настройки")}
      variant={isSoft ? "pill" : "plain"}
      onClick={onInfo}
      className="size-11"
    >
      <Settings size={20} />
    </IconButton>
  );
  if (isSoft) {
    // room opposite a single button, so that the title stays in the middle
    const balance = (onBack || settings) && <span className="w-[44px] shrink-0" />;
    // With `onBack` but no settings the spacer stands on the right, with settings but no `onBack`
    // on the left. With neither, `balance` is falsy and both sides stay empty.
    return (
      <header ref={setHeader} className="bar-top absolute inset-x-0 top-0 z-10 pt-(--sat)">
        <div className="flex items-start justify-between gap-3 px-4 pt-3.5 pb-2">
          {onBack ? (
            <IconButton label={t("Назад")} variant="pill" onClick={onBack} className="size-11">
              <MaskIcon name="back" size={[8, 15]} />
            </IconButton>
          ) : (
            balance
          )}
          <button
            type="button"
            disabled={!onInfo}
            onClick={onInfo}
            className="press lift-1 mx-auto flex min-h-11 min-w-0 items-center gap-[10px] rounded-pill bg-card py-1 pr-[20px] pl-[6px] text-left"
          >
            {/* large type needs the room */}
            <Picture feed={feed} className="size-[36px]" />
            <span className="min-w-0">
              <h1 className="truncate text-row font-semibold">{title}</h1>
              <span className="block truncate text-tiny opacity-70">{subtitle}</span>
            </span>
          </button>
          {settings || balance}
        </div>
      </header>
    );
  }
  // This header stands in the normal flow, so the posts begin below it. The title is aligned left
  // and takes the remaining width, which is why no spacer is needed.
  return (
    <header className="relative z-10 shrink-0 border-b border-border bg-background pt-(--sat)">
      <div className="flex min-h-14 items-center gap-3 px-3 py-1.5 wide:min-h-21 wide:px-6">
        {onBack && <BackButton onBack={onBack} />}
        <button
          type="button"
          disabled={!onInfo}
          onClick={onInfo}
          className="flex min-w-0 flex-1 items-center gap-3 text-left"
        >
          <Picture feed={feed} className="size-11" />
          <span className="min-w-0">
            <h1 className="truncate text-row font-semibold wide:text-title">{title}</h1>
            <span className="block truncate text-small text-muted-foreground">{subtitle}</span>
          </span>
        </button>
        {settings}
      </div>
    </header>
  );
}
