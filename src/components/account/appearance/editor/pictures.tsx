/** Pictures of the client for the preview of a theme. Plain markup: parts of the kit would show the client's own look. */
import {
  ArrowLeft,
  Bell,
  Check,
  ChevronRight,
  type LucideIcon,
  Palette,
  Phone,
  Plus,
  Search,
  User,
} from "lucide-react";
import { memo, type ReactNode } from "react";
import { renderInlineEmoji } from "@/components/content/emoji";
import { classes, type IconName, MaskIcon } from "@/components/kit";
import { TriangleFrame } from "@/components/media/triangle";
import { MINT_PROFILE_TAB, NAV_TABS } from "@/components/shell/nav";
import { useT } from "@/platform/i18n";
import type { NavTabId } from "@/server/api/records";

/**
 * All that a picture learns about the theme through props. Colours, row cards and the floating bar
 * reach it through CSS from the elements around it, so a change of those needs no new props and
 * memo can skip the picture.
 */
interface PictureProps {
  /** The soft look has icons and an island of its own; all the others share theirs. */
  isSoft: boolean;
}

const Face = ({ hue, className }: { hue: number; className: string }) => (
  <span
    className={classes("shrink-0 rounded-pill", className)}
    style={{ background: `linear-gradient(135deg, hsl(${hue} 70% 62%), hsl(${hue + 30} 60% 45%))` }}
  />
);

/**
 * Both icons are required, whichever look is shown, so that a sign can be drawn either way when
 * the style changes.
 */
interface SignProps extends PictureProps {
  mint: IconName;
  line: LucideIcon;
  /**
   * One number for a square icon. Icons with unequal sides, such as the back arrow and the
   * chevron, are therefore drawn without Sign.
   */
  size?: number;
}

/**
 * The icon is renamed to begin with a capital, because JSX takes a lower-case name for an HTML
 * tag.
 */
const Sign = ({ isSoft, mint, line: Line, size = 20 }: SignProps) =>
  isSoft ? <MaskIcon name={mint} size={size} /> : <Line size={size} />;

/**
 * The order in the soft look, with the chat in the middle, third of five.
 */
const ISLAND: readonly NavTabId[] = ["music", "saved", "chat", "wall", "profile"];
/**
 * The same five tabs for the other looks, with the chat first.
 */
const BAR: readonly NavTabId[] = ["chat", "wall", "saved", "music", "profile"];

/**
 * Draws the island for the soft look and a bar for all others. Both are placed absolutely, so they
 * hold on to the nearest positioned element, which is the preview box with its relative class; a
 * positioned wrapper in between would move them. The tabs are plain spans and lead nowhere.
 */
function Navigation({ isSoft, active }: PictureProps & { active: NavTabId }) {
  const t = useT();
  // Whether this bar floats is decided in CSS by a data-nav attribute further up. Floating lifts
  // it off the edges and shows the labels, which are otherwise hidden, so both forms come from the
  // same markup.
  if (!isSoft) {
    return (
      <div className="absolute inset-x-0 bottom-0 flex border-t border-border bg-background in-data-[nav=floating]:plate-raised in-data-[nav=floating]:inset-x-3 in-data-[nav=floating]:bottom-3">
        {BAR.map((id) => {
          const { icon: Icon, label } = NAV_TABS[id];
          // The active tab differs by its text colour alone; in the island it gets a filled pill
          // instead.
          const look = id === active ? "text-primary" : "text-muted-foreground";
          return (
            <span
              key={id}
              className={classes("grid h-12 min-w-0 flex-1 place-content-center justify-items-center", look)}
            >
              <Icon size={22} />
              <span className="hidden max-w-full truncate text-[9px] leading-3 in-data-[nav=floating]:block">
                {t(label)}
              </span>
            </span>
          );
        })}
      </div>
    );
  }
  // The soft island keeps its distance from the edges whatever data-nav says.
  return (
    <div className="lift-2 absolute inset-x-4 bottom-3 flex rounded-pill bg-card p-1.5">
      {ISLAND.map((id) => {
        // The profile tab takes its icon from a constant of its own, the other four from the
        // shared list. Sizes are pairs of width and height, and both sides shrink by the same
        // factor to keep the proportions: 20 by 20 would become 17 by 17.
        const { mint, size } = id === "profile" ? MINT_PROFILE_TAB : NAV_TABS[id];
        const look = id === active ? "bg-accent text-accent-foreground" : "text-ink";
        return (
          <span key={id} className={classes("grid h-10 flex-1 place-items-center rounded-pill", look)}>
            <MaskIcon name={mint} size={[size[0] * 0.85, size[1] * 0.85]} />
          </span>
        );
      })}
    </div>
  );
}

/**
 * Sample rows, newest first. The name is the key of its row and must not repeat. A count of 0
 * stands for a chat without a badge: the row tests count > 0, since React would print a bare 0.
 * Names and texts go through t when drawn, and the hue colours the face.
 */
const CHATS = [
  { name: "Лиза", text: "Скинула фото с моря", time: "18:31", count: 2, hue: 18 },
  { name: "Поход в субботу", text: "Палатку беру я", time: "17:04", count: 0, hue: 150 },
  { name: "Папа", text: "Купи хлеба по дороге", time: "15:20", count: 1, hue: 215 },
  { name: "Новости двора", text: "Завтра обещают снег", time: "12:00", count: 0, hue: 280 },
] as const;

/** Memoised, like the others: a dragged colour changes the box around them and nothing in them. */
export const ChatsPicture = memo(({ isSoft }: PictureProps) => {
  const t = useT();
  // A fragment, so that the navigation is placed against the preview box itself. Rows turn into
  // cards through a data-rows attribute further up, not through a prop. The box has a fixed height
  // of 420 pixels and hides what runs over.
  return (
    <>
      <div className="flex items-center justify-between px-4 pt-4 pb-2.5">
        <span className="text-small font-semibold text-primary">{t("Изм.")}</span>
        <span className="text-title font-semibold">{t("Чаты")}</span>
        <Sign isSoft={isSoft} mint="stkAdd" line={Plus} />
      </div>
      <div className="mx-4 flex h-9 items-center gap-2 rounded-control bg-surface-4/70 px-3 text-small text-muted-foreground">
        <Sign isSoft={isSoft} mint="search" line={Search} size={16} />
        {t("Поиск")}
      </div>
      <div className="flex gap-2 overflow-hidden px-4 py-2.5 text-small font-medium whitespace-nowrap">
        <span className="rounded-control bg-primary px-3 py-1 text-primary-foreground">{t("Все")}</span>
        <span className="rounded-control bg-surface-4 px-3 py-1">{t("Непрочитанные")}</span>
        <span className="rounded-control bg-surface-4 px-3 py-1">{t("Каналы")}</span>
      </div>
      <div className="px-4 in-data-[rows=cards]:grid in-data-[rows=cards]:gap-2">
        {CHATS.map(({ name, text, time, count, hue }) => (
          <div
            key={name}
            className="flex items-center gap-3 py-2 in-data-[rows=cards]:plate in-data-[rows=cards]:px-3"
          >
            <Face hue={hue} className="size-10" />
            <span className="min-w-0 flex-1">
              <span className="block truncate font-semibold">{t(name)}</span>
              <span className="block truncate text-small text-muted-foreground">{t(text)}</span>
            </span>
            <span className="figures grid justify-items-end gap-0.5 text-tiny text-subtle-foreground">
              {time}
              {count > 0 && (
                <span className="grid h-4.5 min-w-4.5 place-items-center rounded-pill bg-accent px-1 font-semibold text-accent-foreground">
                  {count}
                </span>
              )}
            </span>
          </div>
        ))}
      </div>
      <Navigation isSoft={isSoft} active="chat" />
    </>
  );
});

/**
 * One message, which has to stand in a flex column: there the span acts as a block, so its
 * greatest width applies, and self-end or self-start moves it to its side. The flattened tail
 * corner is at the bottom right for own messages and at the bottom left for incoming ones. The
 * time follows the text and floats right, so it shares the last line if there is room.
 */
const Bubble = ({
  isOwn = false,
  time,
  children,
}: {
  /**
   * Left out, the message is an incoming one.
   */
  isOwn?: boolean;
  /**
   * Shown as given, without formatting.
   */
  time: string;
  children: ReactNode;
}) => (
  <span
    className={classes(
      "max-w-[80%] rounded-bubble px-3 py-1.5",
      isOwn
        ? "self-end rounded-br-bubble-tail bg-bubble-own text-bubble-own-foreground"
        : "self-start rounded-bl-bubble-tail bg-bubble-in text-bubble-in-foreground",
    )}
  >
    {children}
    <span className="figures float-right mt-1.5 ml-2 text-tiny opacity-80">{time}</span>
  </span>
);

/**
 * The one picture without navigation: a header, the messages and a field for writing share the
 * full height of the box. The messages take what the other two leave and gather at the bottom, so
 * if they don't fit, the oldest are cut off at the top.
 */
export const TalkPicture = memo(({ isSoft }: PictureProps) => {
  const t = useT();
  // The back arrow picks its icon here because the soft one is 7 by 13, and Sign takes a single
  // number. The send icon is the same in every look. The first chat's hue, 18, is used again for
  // the face, so both pictures show the same person.
  return (
    <div className="flex h-full flex-col bg-chat-canvas">
      <div className="flex items-center gap-3 bg-background px-4 py-3">
        {isSoft ? <MaskIcon name="back" size={[7, 13]} /> : <ArrowLeft size={20} />}
        <Face hue={18} className="size-9" />
        <span className="min-w-0 flex-1">
          <span className="block truncate font-semibold">{t("Лиза")}</span>
          <span className="block text-tiny text-online">{t("в сети")}</span>
        </span>
        <Sign isSoft={isSoft} mint="actCall" line={Phone} />
      </div>
      <div className="flex min-h-0 flex-1 flex-col justify-end gap-1.5 overflow-hidden px-3 py-2">
        <span className="self-center rounded-pill bg-card/80 px-2.5 py-0.5 text-tiny text-muted-foreground">
          {t("Сегодня")}
        </span>
        <Bubble time="18:31">{t("Привет! Как тебе новая тема?")}</Bubble>
        <Bubble isOwn time="18:32">
          {renderInlineEmoji(t("Огонь 🔥 Цвета свои подобрал"), "")}
        </Bubble>
        <Bubble time="18:33">{t("Покажешь в профиле?")}</Bubble>
        <span className="flex items-end gap-1 self-end">
          <span className="figures rounded-pill bg-card/80 px-1.5 text-tiny text-muted-foreground">0:07</span>
          <TriangleFrame size={84} innerClassName="bg-surface-4" />
        </span>
      </div>
      <div className="flex items-center gap-2 bg-background px-3 py-2.5">
        <span className="flex h-9 flex-1 items-center rounded-control border border-border bg-surface-3 px-3.5 text-small text-muted-foreground">
          {t("Сообщение")}
        </span>
        <span className="grid size-9 place-items-center rounded-pill bg-primary text-primary-foreground">
          <MaskIcon name="send" size={18} />
        </span>
      </div>
    </div>
  );
});

interface PictureRowProps extends SignProps {
  /**
   * Already translated by the caller, unlike the sample chats, which are translated where they are
   * drawn.
   */
  label: string;
}

/**
 * A row of the settings. The soft look sets it tighter and paints the sign in ink instead of the
 * primary colour. The chevron is chosen apart from the sign, because its two forms differ in size
 * and colour as well.
 */
const PictureRow = ({ isSoft, mint, line, label }: PictureRowProps) => (
  <span className={classes("flex items-center gap-3 px-4", isSoft ? "py-1.5" : "py-2")}>
    <span className={isSoft ? "text-ink" : "text-primary"}>
      <Sign isSoft={isSoft} mint={mint} line={line} size={18} />
    </span>
    <span className="flex-1">{label}</span>
    {isSoft ? (
      <MaskIcon name="chevron" size={[5, 10]} className="text-muted-foreground" />
    ) : (
      <ChevronRight size={16} className="text-subtle-foreground" />
    )}
  </span>
);

/**
 * A heading over a card, used by the soft look only. The negative margin takes 4 pixels off the
 * grid's gap of 6, so the heading stands 2 pixels above its card and clearly belongs to it.
 */
const PictureLabel = ({ children }: { children: ReactNode }) => (
  <span className="-mb-1 px-3 text-tiny font-medium text-muted-foreground">{children}</span>
);

/**
 * The same cards in two arrangements. The soft look adds headings and a caption, and has a
 * different third row; the others show a red button at the end instead. Its smaller gaps and
 * paddings win back some of the height that the added lines take.
 */
export const SettingsPicture = memo(({ isSoft }: PictureProps) => {
  const t = useT();
  // As in the chats, a fragment keeps the navigation tied to the preview box. It lies over the
  // lower end of the content, so rows added here may disappear behind it.
  return (
    <>
      <div className={classes("grid px-4", isSoft ? "gap-1.5 pt-3" : "gap-2 pt-4")}>
        <span className="text-center text-title font-semibold">{t("Настройки")}</span>
        <div className="plate grid gap-1.5 px-4 py-2">
          <span className="flex items-center justify-between font-semibold">
            {t("Питомец")}
            <span className="rounded-pill bg-pet/16 px-2.5 py-0.5 text-tiny text-pet">{t("Счастлив")}</span>
          </span>
          <span className="h-1.5 overflow-hidden rounded-pill bg-surface-4">
            <span className="block h-full w-[78%] rounded-pill bg-pet" />
          </span>
        </div>
        {isSoft && <PictureLabel>{t("Аккаунт")}</PictureLabel>}
        <div className="plate divided grid">
          <PictureRow isSoft={isSoft} mint="rowAt" line={User} label={t("Профиль")} />
          <PictureRow isSoft={isSoft} mint="rowBell" line={Bell} label={t("Уведомления")} />
          {isSoft ? (
            <PictureRow isSoft mint="rowLock" line={User} label={t("Конфиденциальность")} />
          ) : (
            <PictureRow isSoft={false} mint="rowAppearance" line={Palette} label={t("Оформление")} />
          )}
        </div>
        {isSoft && <PictureLabel>{t("Оформление")}</PictureLabel>}
        <div className="plate grid gap-1.5 px-4 py-2">
          <span className="flex items-center justify-between">
            {t("Звук сообщений")}
            <span className="grid size-5 place-items-center rounded-[6px] bg-primary text-primary-foreground">
              <Check size={14} strokeWidth={3} />
            </span>
          </span>
          <span className="rounded-control bg-surface-4 py-1.5 text-center text-small font-semibold">
            {t("Поделиться профилем")}
          </span>
          {!isSoft && (
            <span className="rounded-control bg-destructive py-1.5 text-center text-small font-semibold text-destructive-foreground">
              {t("Выйти")}
            </span>
          )}
        </div>
        {isSoft && (
          <span className="px-3 text-tiny text-muted-foreground">
            {t("Подпись под карточкой — приглушённым цветом темы.")}
          </span>
        )}
      </div>
      <Navigation isSoft={isSoft} active="profile" />
    </>
  );
});
