import { DropdownMenu } from "radix-ui";
import { useEffect, useRef, useState } from "react";
import { classes, MenuContent, MenuItem } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { useBackAction } from "@/platform/viewport";
import { setVoiceSpeed, useVoiceSpeed } from "@/stores/player";
import { OWN_PRESSES } from "../presses";

/** A tap goes on to the next one. */
export const VOICE_SPEED_CYCLE: readonly number[] = [1, 1.5, 2, 0.5];
const VOICE_SPEED_MENU: readonly number[] = [0.5, 0.75, 1, 1.25, 1.5, 1.75, 2];
const HOLD_MS = 380;

/** A speed that taps don't lead to is followed by the first one. */
export const nextVoiceSpeed = (speed: number): number =>
  VOICE_SPEED_CYCLE[(VOICE_SPEED_CYCLE.indexOf(speed) + 1) % VOICE_SPEED_CYCLE.length]!;

/** Steps through the speeds; held, or by its context menu, it offers all of them. */
export function SpeedButton() {
  const speed = useVoiceSpeed();
  const [isOpen, setOpen] = useState(false);
  /** The menu is mounted only when it is wanted: a chat may hold many recordings. */
  const [hasMenu, setHasMenu] = useState(false);
  /** Ends the wait for a long press; null once it was one. */
  const hold = useRef<(() => void) | null>(null);
  useBackAction(isOpen, () => setOpen(false));
  useEffect(() => () => hold.current?.(), []);
  const open = () => {
    hold.current?.();
    hold.current = null;
    setHasMenu(true);
    setOpen(true);
  };
  return (
    <span {...OWN_PRESSES} className="relative">
      <button
        type="button"
        aria-label={translate("Скорость {n}×", { n: speed })}
        aria-haspopup="menu"
        onPointerDown={({ button }) => {
          hold.current?.();
          hold.current = button === 0 ? after(HOLD_MS, open) : null;
        }}
        onPointerCancel={() => {
          hold.current?.();
          hold.current = null;
        }}
        onClick={({ detail }) => {
          const wasPressed = hold.current !== null;
          hold.current?.();
          hold.current = null;
          // a click by keyboard (`detail` is 0) had no press before it
          if (wasPressed || detail === 0) setVoiceSpeed(nextVoiceSpeed(speed));
        }}
        onContextMenu={(event) => {
          event.preventDefault();
          open();
        }}
        className={classes(
          "press touch-area figures min-w-[36px] rounded-pill tint-15 px-1.5 py-0.5 text-center text-tiny font-semibold select-none",
          speed === 1 && "opacity-75",
        )}
      >
        {speed}×
      </button>
      {hasMenu && <SpeedMenu speed={speed} isOpen={isOpen} onOpenChange={setOpen} onChoose={setVoiceSpeed} />}
    </span>
  );
}

interface SpeedMenuProps {
  speed: number;
  isOpen: boolean;
  onOpenChange: (isOpen: boolean) => void;
  onChoose: (speed: number) => void;
}

function SpeedMenu({ speed, isOpen, onOpenChange, onChoose }: SpeedMenuProps) {
  return (
    <DropdownMenu.Root open={isOpen} onOpenChange={onOpenChange}>
      <DropdownMenu.Trigger asChild>
        <span className="pointer-events-none absolute inset-0" tabIndex={-1} />
      </DropdownMenu.Trigger>
      <MenuContent side="top">
        {VOICE_SPEED_MENU.map((each) => (
          <MenuItem
            key={each}
            onSelect={() => onChoose(each)}
            className={classes("figures justify-center", each === speed && "font-semibold text-primary")}
          >
            {each}×
          </MenuItem>
        ))}
      </MenuContent>
    </DropdownMenu.Root>
  );
}
