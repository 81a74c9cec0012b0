/*
 * Lets the user reorder, remove and restore navigation tabs, by pointer, by arrow keys or by
 * buttons. The stored order comes from `useNavTabs`, loses the Wall while that section is off, and
 * goes to Dock as `shown`. Each change travels back as a complete new order through `save`, which
 * puts the hidden Wall in again before storing. Dock draws the order of the running drag, if there
 * is one, and else `shown`. Both components share `focusId`, which has to be set before the order
 * changes, because the layout effect in `useGlidingTabs` reads it right after that render.
 */
import { Undo2 } from "lucide-react";
import { type CSSProperties, type KeyboardEvent, useRef } from "react";
import { Button, classes, MaskIcon, restButtons, SettingsCard, SettingsLabel } from "@/components/kit";
import {
  MINT_PROFILE_TAB,
  NAV_TAB_IDS,
  NAV_TABS,
  type NavTab,
  REQUIRED_NAV_TABS,
  saveNavTabs,
  useNavTabs,
} from "@/components/shell/nav";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { useNarrowScreen } from "@/platform/viewport";
import type { NavTabId } from "@/server/api/records";
import { useSections } from "@/stores/settings";
import { useSoftStyle } from "@/stores/theme";
import { useGlidingTabs, useTabDragging } from "./dragging";
import { addTab, moveTab, withHiddenWall } from "./order";

/** The tabs of the navigation, to be dragged into one's own order, taken out and put back. */
export function BottomMenuEditor() {
  const t = useT();
  const isSoft = useSoftStyle();
  // the floating bar has an order of its own
  const isFloating = useNarrowScreen() && isSoft;
  // `stored` may contain the Wall even when it is switched off; `custom` decides whether the
  // button for going back to the default is offered.
  const { tabs: stored, custom } = useNavTabs(isFloating);
  const { wall: hasWall } = useSections();
  // Everything below works on `shown`. `stored` is needed again only in `save`, to find the place
  // of the hidden Wall.
  const shown = hasWall ? stored : stored.filter((id) => id !== "wall");
  // On the floating bar the profile tab has some of its fields replaced; the spread makes a new
  // object and leaves the shared NAV_TABS entry alone.
  const tabOf = (id: NavTabId): NavTab =>
    id === "profile" && isFloating ? { ...NAV_TABS.profile, ...MINT_PROFILE_TAB } : NAV_TABS[id];

  // Null asks for the default order and is passed on as it is. With the Wall off and chat, wall,
  // saved, profile stored, moving saved to the front gives saved, chat, profile; the Wall had one
  // tab before it, so saved, wall, chat, profile is stored. Without this step, the Wall would lose
  // its place for when it is switched on again.
  const save = async (order: readonly NavTabId[] | null) => {
    const whole = order && !hasWall ? withHiddenWall(order, stored) : order;
    // Only "refused" is reported; any other outcome passes without a message.
    if ((await saveNavTabs(whole)) === "refused") toast.error(t("Не удалось сохранить"));
  };
  /** Gets the focus when the pressed button is gone: the next Tab would begin at the top of the page. */
  const focusId = useRef<NavTabId | null>(null);
  const card = useRef<HTMLDivElement>(null);
  // For buttons that vanish once pressed: an added tab leaves the list of missing ones, and the
  // reset button goes with `custom`. The id is set before saving, so that the render with the new
  // order finds it. An added tab gets the focus itself, a reset hands it to the chat tab.
  const saveAndFocus = (order: readonly NavTabId[] | null, id: NavTabId) => {
    restButtons(card.current);
    focusId.current = id;
    void save(order);
  };
  // While the section is off the Wall isn't offered here: it may still be in `stored`, and adding
  // it would show nothing.
  const missing = NAV_TAB_IDS.filter((id) => !shown.includes(id) && (hasWall || id !== "wall"));
  return (
    <>
      <SettingsLabel>{t("Нижнее меню")}</SettingsLabel>
      <SettingsCard>
        <div ref={card} className="grid grid-cols-[minmax(0,1fr)] gap-3 p-4">
          <Dock shown={shown} tabOf={tabOf} isSoft={isSoft} focusId={focusId} onChange={save} />
          <p className="text-small text-muted-foreground">
            {t(
              "Перетащите вкладку, чтобы поменять порядок. Чаты и профиль убрать нельзя; убранное — строкой в списке чатов.",
            )}
          </p>
          {missing.length > 0 && (
            <div className="flex flex-wrap items-center gap-2">
              <span className="text-small font-medium">{t("Можно добавить")}</span>
              {missing.map((id) => (
                <Button
                  key={id}
                  variant="secondary"
                  size="small"
                  onClick={() => saveAndFocus(addTab(shown, id), id)}
                >
                  <TabIcon tab={tabOf(id)} isSoft={isSoft} share={0.7} />
                  {t(tabOf(id).label)}
                  <MaskIcon name="stkAdd" size={14} />
                </Button>
              ))}
            </div>
          )}
          {!hasWall && (
            <p className="text-small text-muted-foreground">
              {t("Стена выключена в «Разделах» ниже — её вкладки нет.")}
            </p>
          )}
          {custom && (
            <Button
              variant="ghost"
              size="small"
              className="-ml-2 justify-self-start"
              onClick={() => saveAndFocus(null, "chat")}
            >
              <Undo2 size={16} />
              {t("Как было")}
            </Button>
          )}
        </div>
      </SettingsCard>
    </>
  );
}

/**
 * Soft style uses the masked icon with a width and height of its own, scaled alike to keep its
 * proportions; otherwise the icon is square, so a share of 0.7 makes 24 px into 16.8.
 */
function TabIcon({ tab, isSoft, share = 1 }: { tab: NavTab; isSoft: boolean; share?: number }) {
  if (!isSoft) return <tab.icon size={24 * share} />;
  const [width, height] = tab.size;
  return <MaskIcon name={tab.mint} size={[width * share, height * share]} />;
}

interface DockProps {
  shown: readonly NavTabId[];
  tabOf: (id: NavTabId) => NavTab;
  isSoft: boolean;
  /** The tab that has the focus, or gets it when its order changes. */
  focusId: { current: NavTabId | null };
  /**
   * Gets the visible tabs only; the parent adds the hidden Wall.
   */
  onChange: (order: readonly NavTabId[]) => void;
}

/**
 * Two orders meet here: `order` is what is drawn and follows the drag, `shown` is what the last
 * change left and is the base for key moves.
 */
function Dock({ shown, tabOf, isSoft, focusId, onChange }: DockProps) {
  const t = useT();
  const { dock, order, drag, begin, dockEvents } = useTabDragging(shown, onChange);
  // The held tab's id is passed so that it isn't animated: its place comes from the inline
  // transform below.
  useGlidingTabs(dock, order, drag?.id, focusId);

  const moveByKey = (id: NavTabId) => (event: KeyboardEvent) => {
    // Other keys find nothing and return before `preventDefault`, so Tab and Enter keep their
    // usual effect.
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step) return;
    event.preventDefault();
    // Stops at the ends: for the last of five tabs, ArrowRight gives min(4, 5) = 4. That is its
    // own place, `moveTab` returns the same array, and the comparison by identity below spares a
    // needless save.
    const to = Math.min(shown.length - 1, Math.max(0, shown.indexOf(id) + step));
    const next = moveTab(shown, id, to);
    if (next !== shown) onChange(next);
  };
  return (
    <ul
      ref={dock}
      {...dockEvents}
      className="relative flex rounded-[calc(var(--radius)+4px)] bg-surface-4/60 py-2 select-none"
    >
      {order.map((id, index) => {
        const tab = tabOf(id);
        const name = t(tab.label);
        const isHeld = drag?.id === id;
        // `drag.left` counts from the dock's edge, but a transform counts from the tab's own slot,
        // and 100% is one tab's width. With slots of 60 px, a tab at index 2 and a left of 130 is
        // shifted by 130 - 120 = 10 px. When the order changes under the finger, the index changes
        // too and the tab stays where it is held.
        const style: CSSProperties | undefined = isHeld
          ? { transform: `translateX(calc(${drag.left}px - ${index * 100}%))` }
          : undefined;
        return (
          <li
            key={id}
            data-dock-tab={id}
            style={style}
            className={classes("relative min-w-0 flex-1", isHeld && "z-10")}
          >
            <button
              type="button"
              aria-label={`${name}, ${t("{i} из {n}", { i: index + 1, n: order.length })}`}
              aria-keyshortcuts="ArrowLeft ArrowRight"
              onPointerDown={begin(id)}
              onKeyDown={moveByKey(id)}
              onFocus={() => {
                // Moving an element within the page can cost it the focus; `useGlidingTabs` gives
                // it back to the tab noted here.
                focusId.current = id;
              }}
              className={classes(
                "grid w-full touch-pan-y grid-cols-[minmax(0,1fr)] justify-items-center gap-1 rounded-card py-1",
                drag ? "cursor-grabbing" : "cursor-grab",
              )}
            >
              <span
                className={classes(
                  "grid size-[48px] place-items-center rounded-[16px] bg-card text-ink transition-[scale,box-shadow] duration-normal",
                  isHeld ? "lift-2 scale-110" : "lift-1",
                  drag && !isHeld && "wiggling",
                )}
              >
                <TabIcon tab={tab} isSoft={isSoft} />
              </span>
              {/* in pixels, like the tabs themselves: larger words would break */}
              <span className="-mx-1 line-clamp-2 text-center text-[11px] leading-[14px] font-medium">
                {name}
              </span>
            </button>
            {!REQUIRED_NAV_TABS.includes(id) && !drag && (
              <button
                type="button"
                aria-label={t("Убрать из меню: {name}", { name })}
                title={t("Убрать из меню: {name}", { name })}
                onClick={() => {
                  restButtons(dock.current);
                  // The removed tab takes its button along, so the next tab gets the focus, or the
                  // previous one at the end: taking music out of chat, music, profile leads to
                  // profile.
                  focusId.current = order[index + 1] ?? order[index - 1] ?? null;
                  // The remove button is hidden during a drag, so `order` equals `shown` here.
                  onChange(order.filter((other) => other !== id));
                }}
                className="press lift-1 absolute top-0 left-[calc(50%+12px)] z-1 grid size-[22px] place-items-center rounded-pill bg-surface-4 text-foreground after:absolute after:[inset:-12px_-11px_-6px_-7px]"
              >
                <MaskIcon name="close" size={11} />
              </button>
            )}
          </li>
        );
      })}
    </ul>
  );
}
