/*
 * Draws the header as separate pieces floating over the feed: a back button with a count of unread
 * messages elsewhere, a pill with name and status, and the chat's picture. The measured height of
 * the whole goes to the glass header hook, since the header takes no room of its own. The pill
 * follows its content's size, while texts that change inside it melt from old to new.
 */
import { Lock } from "lucide-react";
import { useState } from "react";
import { Badge, IconButton, MaskIcon, useGlassHeaderHeight } from "@/components/kit";
import { useMinute } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { ChatPicture } from "./ChatPicture";
import { membersText, presenceOf, useActivityLine, useOtherUnreadCount } from "./facts";
import type { HeaderProps } from "./Header";
import { LiquidPill } from "./LiquidPill";
import { LiquidText } from "./LiquidText";

/** At the usual text size. */
const SLOT_PX = 43;

/**
 * The badge is missing at 0, shows 99 as it is and 100 as "99+". It ignores the pointer, so a
 * press on it where it overlaps the button still goes back.
 */
function BackPill({ chatId, onBack }: { chatId: string; onBack: () => void }) {
  const t = useT();
  const otherUnreadCount = useOtherUnreadCount(chatId);
  return (
    <span className="relative">
      <IconButton label={t("Назад")} variant="pill" onClick={onBack} className="size-10.75">
        <MaskIcon name="back" size={[8, 15]} />
      </IconButton>
      {otherUnreadCount > 0 && (
        <Badge className="pointer-events-none absolute -top-1 -right-2">
          {otherUnreadCount > 99 ? "99+" : otherUnreadCount}
        </Badge>
      )}
    </span>
  );
}

function Status({ chatId, facts }: Pick<HeaderProps, "chatId" | "facts">) {
  const t = useT();
  const { peer, group, isSaved } = facts;
  const activity = useActivityLine(chatId, facts);
  useMinute(); // "5 minutes ago"
  // Used only when there is no activity. It gives an empty string for a chat that is neither known
  // nor saved, and the line is then left out.
  const rest = () => {
    if (peer) return peer.is_bot ? t("бот") : presenceOf(peer);
    if (group) return membersText(group);
    return isSaved ? t("Сообщения для себя") : "";
  };
  const text = activity || rest();
  if (!text) return null;
  return (
    <LiquidText wrap text={text} className={activity ? "text-tiny text-primary" : "text-tiny opacity-70"} />
  );
}

/** Floats over the feed: the way back, the name in a pill, and the picture that opens the chat's menu. */
export function SoftHeader({ chatId, title, facts, doors, onBack }: HeaderProps) {
  const t = useT();
  // State instead of a ref object: the render that follows mounting gives the hook its element.
  const [header, setHeader] = useState<HTMLElement | null>(null);
  useGlassHeaderHeight(header, true);
  const { peer, group, isSecret } = facts;
  // 43 / 4 = 10.75 spacing units, the same as the back button and the empty span that replaces it.
  // Both sides stay equally wide, which keeps the pill in the middle.
  const picture = <ChatPicture facts={facts} size={SLOT_PX} />;
  // Undefined without a peer or group, which makes the pill a plain element instead of a button.
  const openTitle = peer ? doors.profile : group ? doors.group : undefined;
  // The name's greatest width leaves room for everything beside it: 40px for the pill's default
  // padding of 20 on each side, and 35.5 units for two slots (21.5), two gaps (6) and the row's
  // padding (8). A change to one of these has to be carried over into that sum. As the pill grows
  // down over the feed, a second line of status doesn't make the header taller.
  return (
    <header ref={setHeader} className="bar-top absolute inset-x-0 top-0 z-10 pt-(--sat)">
      <div className="flex items-start justify-between gap-3 px-4 pt-3.5 pb-2">
        {onBack ? <BackPill chatId={chatId} onBack={onBack} /> : <span className="w-10.75" />}
        <LiquidPill
          minHeight={SLOT_PX}
          padY={4.5}
          growDown
          onClick={openTitle}
          className="lift-1 rounded-[21.5px] bg-card text-center"
        >
          <span className="block max-w-[calc(100vw-40px-var(--spacing)*35.5)]">
            <span className="flex items-center justify-center gap-1.5">
              {isSecret && <Lock size={13} role="img" aria-label={t("Секретный чат")} className="shrink-0" />}
              <h1 className="min-w-0 text-row font-semibold">
                <LiquidText text={title} />
              </h1>
            </span>
            <Status chatId={chatId} facts={facts} />
          </span>
        </LiquidPill>
        {peer || group ? (
          <button
            type="button"
            aria-label={t("Меню чата")}
            aria-haspopup="menu"
            onClick={doors.menu}
            className="press touch-area shrink-0 rounded-pill"
          >
            {picture}
          </button>
        ) : (
          picture
        )}
      </div>
    </header>
  );
}
