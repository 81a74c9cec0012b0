import type { KeyboardEvent, MouseEvent, ReactNode, TouchEvent } from "react";
import { classes } from "@/components/kit";
import { useStore } from "@/platform/store";
import { LONG_PRESS_MS, type RowSide } from "./gestures";
import { rowButtonId, useList } from "./list-state";
import { followTouch, isTapMeant } from "./touching";

interface RowAction {
  label: string;
  text: string;
  icon: ReactNode;
  isDanger: boolean;
  onClick: () => void;
}

interface MenuCall {
  x: number;
  y: number;
  withKeyboard?: boolean;
  /** The row to lift, after a long press. */
  anchor?: HTMLElement;
}

export interface RowFrameProps {
  id: string;
  /** To which sides the row can be pulled, and the button that then shows. */
  sides: readonly RowSide[];
  /** Asked at each touch, since the window may have changed its size. */
  canSlide: () => boolean;
  actionAt: (side: RowSide) => RowAction;
  onMenu?: (call: MenuCall) => void;
  onOpen: () => void;
  /** A mouse button went down, which can only mean opening the chat; a finger may also begin to scroll. */
  onPress?: () => void;
  longPressMs?: number;
  isSelected?: boolean;
  isBusy?: boolean;
  className?: string;
  /** Beside the row's own button. */
  aside?: ReactNode;
  children: ReactNode;
}

function ActionButton({ action, side, isOpen }: { action: RowAction; side: RowSide; isOpen: boolean }) {
  return (
    <button
      type="button"
      aria-label={action.label}
      inert={!isOpen}
      onClick={action.onClick}
      className={classes(
        "on-fill focus-inside absolute inset-y-0 flex w-20 flex-col items-center justify-center gap-1 text-tiny font-semibold",
        side === "left" ? "right-0" : "left-0",
        action.isDanger ? "bg-destructive text-destructive-foreground" : "bg-primary text-primary-foreground",
      )}
    >
      {action.icon}
      {action.text}
    </button>
  );
}

function clickByKey(event: KeyboardEvent<HTMLElement>) {
  if (event.key !== "Enter" && event.key !== " ") return;
  // a blank would scroll the list
  event.preventDefault();
  if (!event.repeat) event.currentTarget.click();
}

/** What all rows of the list have in common: they open, slide aside under the finger, and call their menu. */
export function RowFrame(props: RowFrameProps) {
  const { id, sides, onMenu, isSelected = false, isBusy = false } = props;
  const list = useList();
  const openSide = useStore(list.openRow, (row) => (row?.id === id ? row.side : null));
  // the button stays drawn until the row has slid back over it
  const pulledSide = useStore(list.pulledRow, (row) => (row?.id === id ? row.side : null));
  const isTabStop = useStore(list.tabStop, (stop) => stop === id);

  const startTouch = ({ nativeEvent, currentTarget }: TouchEvent<HTMLElement>) =>
    followTouch(list, nativeEvent, {
      id,
      element: currentTarget,
      sides: props.canSlide() ? sides : [],
      longPressMs: props.longPressMs ?? LONG_PRESS_MS,
      onLongPress: (point) => onMenu?.({ ...point, anchor: document.getElementById(rowButtonId(id))! }),
    });

  const callMenu = (event: MouseEvent<HTMLElement>) => {
    event.preventDefault();
    // phones raise this event during a long press, which opens a menu of its own
    const isFinger = "pointerType" in event.nativeEvent && event.nativeEvent.pointerType === "touch";
    if (isFinger || list.isTouched || list.menu.get()) return;
    if (event.button === 2 || event.ctrlKey) onMenu?.({ x: event.clientX, y: event.clientY });
    else {
      const { left, top, height } = event.currentTarget.getBoundingClientRect();
      onMenu?.({ x: left + 64, y: top + height / 2, withKeyboard: true });
    }
  };

  return (
    <li
      className={classes("relative list-none overflow-x-clip contain-layout contain-style", props.className)}
    >
      {pulledSide && (
        <ActionButton action={props.actionAt(pulledSide)} side={pulledSide} isOpen={openSide !== null} />
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: gestures over the button, which has keys for all of them */}
      <div
        onTouchStart={isBusy ? undefined : startTouch}
        onContextMenu={callMenu}
        className={classes(
          "relative flex h-full touch-pan-y items-center bg-background px-2 transition-[translate] duration-normal ease-normal select-none [-webkit-touch-callout:none]",
          openSide === "left" && "-translate-x-20",
          openSide === "right" && "translate-x-20",
        )}
      >
        {/* biome-ignore lint/a11y/useSemanticElements: browsers restyle a native button when the mouse lets it go, and hold back the opened chat's remaining work for that frame */}
        <div
          role="button"
          id={rowButtonId(id)}
          aria-disabled={isBusy || undefined}
          aria-busy={isBusy || undefined}
          aria-current={isSelected || undefined}
          tabIndex={isTabStop ? 0 : -1}
          onFocus={() => list.tabStop.set(id)}
          onPointerDown={({ pointerType, button, ctrlKey }) => {
            if (isBusy || pointerType !== "mouse" || button !== 0 || ctrlKey) return;
            if (isTapMeant(list, id)) props.onPress?.();
          }}
          onClick={() => !isBusy && isTapMeant(list, id) && props.onOpen()}
          onKeyDown={clickByKey}
          className={classes(
            "flex h-[calc(100%-2px)] min-w-0 flex-1 items-center gap-3 rounded-card px-2 focus-visible:outline-offset-[-2px] aria-disabled:opacity-50",
            isSelected ? "bg-accent-soft" : "hover:bg-surface-3 active:bg-surface-3",
          )}
        >
          {props.children}
        </div>
        {props.aside}
      </div>
    </li>
  );
}
