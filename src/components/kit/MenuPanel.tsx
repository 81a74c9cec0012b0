/*
 * Draws one level of a menu: the items, or a row leading back followed by the open item's submenu.
 * The owner keeps which item is open and changes it when onOpen asks. The highlight is the real
 * focus, moved between the buttons by keys and mouse alike, and a layout effect places it anew
 * when the level changes.
 */
import { ChevronLeft, ChevronRight } from "lucide-react";
import {
  type CSSProperties,
  Fragment,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useLayoutEffect,
  useRef,
} from "react";
import { standing } from "@/platform/edges";
import { classes } from "./classes";

/**
 * Labels are the React keys of the rows, so they must differ within a level.
 */
export interface LongPressMenuItem {
  label: string;
  icon?: ReactNode;
  /** A second, quieter line. */
  hint?: string;
  danger?: boolean;
  /** Has a line above it. */
  apart?: boolean;
  /**
   * Not called when the item has a submenu. The panel doesn't close itself after it: onClose is
   * called for Escape alone.
   */
  onClick?: () => void;
  /** Opens these in place of acting. */
  sub?: readonly LongPressMenuItem[];
}

interface MenuPanelProps {
  items: readonly LongPressMenuItem[];
  /** The item whose submenu shows. */
  open: LongPressMenuItem | null;
  /**
   * Null leads back to the upper level.
   */
  onOpen: (item: LongPressMenuItem | null) => void;
  onClose: () => void;
  /** Keys opened it: they go on from the first item. */
  withKeyboard?: boolean;
  /** Parts a submenu's first row, which leads back, from the others. */
  withDivider?: boolean;
  itemClassName?: string;
  className?: string;
  style?: CSSProperties;
}

/**
 * The row to focus next, from the current one, which is -1 while none has the focus. Both ends
 * wrap: with 4 rows ArrowDown goes from 3 to 0 and from -1 to 0, ArrowUp from 0 or -1 to 3.
 */
const STEPS: Partial<Record<string, (at: number, count: number) => number>> = {
  ArrowDown: (at, count) => (at + 1) % count,
  ArrowUp: (at, count) => (at <= 0 ? count : at) - 1,
  Home: () => 0,
  End: (_, count) => count - 1,
};

function Item({
  item,
  className,
  ...props
}: {
  item: LongPressMenuItem;
  className?: string;
  onClick?: () => void;
}) {
  return (
    <button
      type="button"
      role="menuitem"
      tabIndex={-1}
      aria-haspopup={item.sub && "menu"}
      {...props}
      className={classes(
        "flex w-full items-center gap-[12px] rounded-[calc(var(--radius)-6px)] px-[12px] py-0.5 text-left text-row select-none focus:bg-surface-3 active:bg-surface-3",
        item.danger && "font-medium text-destructive",
        className,
      )}
    >
      {item.icon && <span className="grid w-[20px] shrink-0 place-items-center">{item.icon}</span>}
      <span className="min-w-0 flex-1">
        <span className="block">{item.label}</span>
        {item.hint && <span className="block text-small text-muted-foreground">{item.hint}</span>}
      </span>
      {item.sub && <ChevronRight size={16} className="shrink-0 text-subtle-foreground" />}
    </button>
  );
}

const Divider = () => <div className="mx-3 my-1 h-px bg-divider" />;

/**
 * In the order drawn, with a submenu's back row first. Only on the upper level do these positions
 * match those in the items.
 */
const buttonsOf = (panel: RefObject<HTMLElement | null>): HTMLElement[] => [
  ...(panel.current?.querySelectorAll<HTMLElement>('[role="menuitem"]') ?? []),
];

/** The items of a row's menu, one level at a time. */
export function MenuPanel(props: MenuPanelProps) {
  const { items, open, onOpen, onClose, withKeyboard = false } = props;
  const panel = useRef<HTMLDivElement>(null);
  const isByKeyboard = useRef(withKeyboard);
  // Found by identity: the open item must come from this very array, as an equal copy would count
  // as none. The effect below depends on the position, so a fresh array in the same order doesn't
  // move the focus.
  const openAt = open ? items.indexOf(open) : -1;
  const shownBefore = useRef(-1);

  // focuses a submenu's first item, and after closing it the item that had opened it
  useLayoutEffect(() => {
    // Opening item 2 focuses button 0, the back row, and stores 2; closing makes openAt -1, so
    // button 2 gets the focus and -1 is stored. At the first mount the stored -1 becomes 0.
    const at = openAt < 0 ? Math.max(0, shownBefore.current) : 0;
    shownBefore.current = openAt;
    // Without keys the panel itself takes the focus: no row is highlighted, yet key presses arrive
    // here.
    const target = isByKeyboard.current ? buttonsOf(panel)[at] : panel.current;
    target?.focus({ preventScroll: true });
  }, [openAt]);

  // What standing.menu returns becomes the effect's cleanup.
  useLayoutEffect(() => standing.menu(panel.current), []);

  const onKeyDown = (event: KeyboardEvent) => {
    const all = buttonsOf(panel);
    const at = all.indexOf(document.activeElement as HTMLElement);
    const step = STEPS[event.key];
    // Null within a submenu, where the back row shifts the positions and ArrowRight opens nothing.
    const focused = open ? null : items[at];
    // Set before a key can change the level, so the effect above focuses a row and not the panel.
    // Enter counts too, though its press is left to the button.
    isByKeyboard.current = true;
    if (step) all[step(at, all.length)]?.focus();
    else if (event.key === "ArrowRight" && focused?.sub) onOpen(focused);
    else if (event.key === "ArrowLeft" && open) onOpen(null);
    else if (event.key === "Escape") onClose();
    // Tab does nothing: it would lead into the page that the menu covers
    else if (event.key !== "Tab") return;
    // Reached by the keys handled above and by Tab. Others have returned, so Enter and Space still
    // press the focused button.
    event.preventDefault();
    event.stopPropagation();
  };

  return (
    <div
      ref={panel}
      role="menu"
      tabIndex={-1}
      onKeyDown={onKeyDown}
      onPointerMove={({ target, pointerType }) => {
        // A mouse moves the same focus as the arrows, so they go on from the row under it. Touch
        // is left out: a finger that scrolls would drag the highlight along.
        const item = (target as Element).closest<HTMLElement>('[role="menuitem"]');
        if (pointerType === "mouse" && item && item !== document.activeElement)
          item.focus({ preventScroll: true });
      }}
      className={classes(
        "plate-raised overflow-y-auto overscroll-contain p-1.5 focus-visible:outline-none [&_:focus-visible]:outline-offset-[-2px]",
        props.className,
      )}
      style={props.style}
    >
      {open && (
        <>
          <Item
            item={{ label: open.label, icon: <ChevronLeft size={20} /> }}
            className={classes("text-muted-foreground", props.itemClassName)}
            onClick={() => onOpen(null)}
          />
          {props.withDivider && <Divider />}
        </>
      )}
      {(open?.sub ?? items).map((item) => (
        <Fragment key={item.label}>
          {item.apart && <Divider />}
          <Item
            item={item}
            className={props.itemClassName}
            onClick={() => (item.sub ? onOpen(item) : item.onClick?.())}
          />
        </Fragment>
      ))}
    </div>
  );
}
