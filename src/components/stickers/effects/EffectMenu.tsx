/*
 * Draws a layer over the page with a preview of what is being sent, a menu of further ways to
 * send, and the effects. Presses on the layer and on the entries all go through one tap guard, so
 * that the remains of the gesture that opened the menu don't choose or close anything. Keys are
 * taken at the document instead, because focus usually stays in the field behind. Every outcome is
 * handed to the caller through callbacks; the menu itself holds no open state and stays until it
 * is unmounted.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef } from "react";
import { createPortal } from "react-dom";
import { AnimatedEmoji } from "@/components/content/emoji";
import { RichText } from "@/components/content/text";
import { classes } from "@/components/kit";
import { Cleanup, listen } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { useBackAction } from "@/platform/viewport";
import type { EffectKind, TextEntity } from "@/server/api/records";
import { EFFECTS } from "./payload";
import { type MenuTapGuard, useMenuTapGuard } from "./tap-guard";
import "./effects.css";

/** One more way to send, above the effects; its texts are translated already. */
interface EffectMenuAction {
  /**
   * Tells the entries apart for React. It is taken off before the rest is spread, which is why
   * EntryProps leaves it out.
   */
  key: string;
  icon: ReactNode;
  label: string;
  hint?: string;
  /**
   * Reached by touch or click through the tap guard, never directly.
   */
  onPick: () => void;
}

export interface EffectMenuProps {
  /** The message that is about to be sent. */
  preview?: { text: string; entities?: readonly TextEntity[] | null } | null;
  /** The preview of what isn't text. */
  children?: ReactNode;
  onPick: (kind: EffectKind) => void;
  /**
   * Called for a press beside the card and for Escape, and handed to the back action. The menu
   * stays if the caller does nothing here.
   */
  onClose: () => void;
  actions?: readonly EffectMenuAction[];
  /** Whether the effects are offered. */
  effects?: boolean;
  /** Says why there are no effects. */
  effectsNote?: string;
}

const ICON_PX = 30;
/**
 * The icons start one after another: the first of the four effects at 160 ms, the last at 160 + 3
 * * 70 = 370 ms.
 */
const FIRST_PLAYS_AFTER_MS = 160;
const NEXT_PLAYS_AFTER_MS = 70;

/**
 * How to send what is written. No dialog: the field keeps the focus, or the phone's keyboard would close. Choosing
 * doesn't close it, its caller does.
 */
export default function EffectMenu({
  preview,
  children,
  onPick,
  onClose,
  actions = [],
  effects = true,
  effectsNote,
}: EffectMenuProps) {
  const t = useT();
  // One guard for the layer and all entries: a touch on one of them has to be known when the click
  // that follows lands on another.
  const guard = useMenuTapGuard();
  const card = useRef<HTMLDivElement>(null);
  useBackAction(true, onClose);
  useMenuKeys(card, onClose);

  // Two steps: the way is bound while rendering, and the time since opening is measured only when
  // the inner function runs. Calling the outer one alone closes nothing.
  const dismiss = (way: string) => () => {
    const openMs = Math.round(performance.now() - guard.openedAt);
    appLog.info(`effect menu закрыто мимо: ${way} через ${openMs} мс`);
    onClose();
  };
  // Names the whole menu when there are no other actions, and then heads the effects too. With
  // actions, both places use other words.
  const caption = t("Отправить с эффектом");
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape closes it too
    <div
      data-keep-panel
      className="fixed inset-0 z-send-menu flex touch-none flex-col items-center justify-center gap-3 px-4 pt-[max(12px,var(--sat))] pb-[max(12px,var(--sab))] select-none"
      onTouchEnd={guard.viaTouch(dismiss("touchend"))}
      onClick={guard.viaClick(dismiss("click"))}
      onContextMenu={guard.viaContextMenu(dismiss("contextmenu"))}
      onMouseDown={guard.keepFocus}
    >
      <div className="send-menu-scrim absolute inset-0 -z-1" />
      {preview?.text && (
        <div
          inert
          className="send-menu-preview on-fill w-fit max-w-80 min-w-0 shrink-0 rounded-bubble rounded-br-bubble-tail bg-bubble-own px-3.5 py-2 text-body text-bubble-own-foreground"
        >
          <p className="line-clamp-6 whitespace-pre-wrap">
            <RichText text={preview.text} entities={preview.entities} seed="send-preview" />
          </p>
        </div>
      )}
      {children && (
        <div inert className="send-menu-preview shrink-0 [--from-scale:0.55]">
          {children}
        </div>
      )}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: keeps presses from the layer */}
      <div
        ref={card}
        role="menu"
        tabIndex={-1}
        aria-label={actions.length > 0 ? t("Как отправить") : caption}
        onClick={(event) => event.stopPropagation()}
        onTouchEnd={(event) => event.stopPropagation()}
        className="send-menu-card plate-raised focus-inside min-h-0 w-82 max-w-full touch-pan-y overflow-y-auto overscroll-contain p-1.5"
      >
        {actions.map(({ key, ...action }) => (
          <Entry key={key} {...action} guard={guard} />
        ))}
        {!effects && effectsNote && (
          <>
            <Rule />
            <p className="px-3 pt-1 pb-2 text-small text-balance text-muted-foreground">{effectsNote}</p>
          </>
        )}
        {effects && (
          <>
            {actions.length > 0 && <Rule />}
            <p className="px-3 pt-1.5 pb-1 text-small font-medium text-muted-foreground">
              {actions.length > 0 ? t("С эффектом") : caption}
            </p>
            {EFFECTS.map(({ key, label, hint, icon }, at) => (
              <Entry
                key={key}
                icon={
                  <AnimatedEmoji
                    emoji={icon}
                    size={ICON_PX}
                    autoPlay
                    delay={FIRST_PLAYS_AFTER_MS + at * NEXT_PLAYS_AFTER_MS}
                  />
                }
                label={t(label)}
                hint={t(hint)}
                onPick={() => onPick(key)}
                guard={guard}
              />
            ))}
          </>
        )}
      </div>
    </div>,
    document.body,
  );
}

const Rule = () => <div className="mx-3 my-1.5 h-px bg-divider" />;

interface EntryProps extends Omit<EffectMenuAction, "key"> {
  guard: MenuTapGuard;
}

/**
 * Touch and click both lead to the same choice, and the guard keeps one tap from counting twice.
 * Entries are out of the Tab order, so the arrow keys are what moves the focus here, and a mouse
 * press leaves it in the field.
 */
function Entry({ icon, label, hint, onPick, guard }: EntryProps) {
  return (
    <button
      type="button"
      role="menuitem"
      tabIndex={-1}
      onTouchEnd={guard.viaTouch(onPick)}
      onClick={guard.viaClick(onPick)}
      onMouseDown={guard.keepFocus}
      className={classes(
        "flex min-h-12 w-full items-center gap-3 rounded-[calc(var(--radius)-6px)] px-3 py-1.5 text-left",
        "transition-colors hover:bg-surface-3 focus-visible:bg-surface-3 active:bg-surface-3",
      )}
    >
      <span aria-hidden className="grid w-[30px] shrink-0 place-items-center">
        {icon}
      </span>
      <span className="min-w-0">
        <span className="block text-row font-semibold">{label}</span>
        {hint && <span className="block text-small text-muted-foreground">{hint}</span>}
      </span>
    </button>
  );
}

/**
 * Index of the entry to focus next, where -1 means that none has the focus yet. With four entries,
 * ArrowDown goes from -1 to 0 and from 3 round to 0; ArrowUp goes from both -1 and 0 to 3. An
 * empty menu yields an index without an entry, which the caller has to bear.
 */
const STEPS: Partial<Record<string, (at: number, count: number) => number>> = {
  ArrowDown: (at, count) => (at + 1) % count,
  ArrowUp: (at, count) => (at <= 0 ? count : at) - 1,
  Home: () => 0,
  End: (_, count) => count - 1,
};

/**
 * The field keeps the focus, so all keys are caught on their way to it, and with them what a phone's keyboard writes:
 * they are the menu's as long as it is open.
 */
function useMenuKeys(card: { current: HTMLElement | null }, onClose: () => void): void {
  // An effect event, so that listeners added once still call the latest onClose.
  const act = useEffectEvent((event: KeyboardEvent) => {
    const isInMenu = card.current?.contains(document.activeElement);
    const step = STEPS[event.key];
    // Comes before the early return, so that Enter on an entry isn't heard by the page as well.
    // Stopping the event leaves the browser's press of the button intact; preventDefault would
    // cancel it.
    event.stopPropagation();
    // the browser itself presses the focused entry
    if (isInMenu && (event.key === "Enter" || event.key === " ")) return;
    if (event.key === "Escape") onClose();
    else if (step) {
      // Looked up anew at each key, in document order: actions and effects form one ring, even if
      // the entries have changed since the last key.
      const entries = [...(card.current?.querySelectorAll<HTMLElement>('[role="menuitem"]') ?? [])];
      const at = entries.indexOf(document.activeElement as HTMLElement);
      entries[step(at, entries.length)]?.focus();
    }
    // the browser's own, such as loading anew
    if (!event.ctrlKey && !event.metaKey && !/^F\d/.test(event.key)) event.preventDefault();
  });
  useEffect(() => {
    const cleanup = new Cleanup();
    // Capturing at the document comes before the field's own handlers; in the bubbling phase the
    // field would have acted on the key already.
    const capture = { capture: true };
    cleanup.add(listen(document, "keydown", (event: KeyboardEvent) => act(event), capture));
    // A phone's keyboard may write without a usable keydown, so cancelling keys alone would let
    // its text into the field.
    cleanup.add(listen(document, "beforeinput", (event) => event.preventDefault(), capture));
    // Without this the page would stay deaf to the keyboard after the menu is gone.
    return () => cleanup.run();
  }, []);
}
