/*
 * Opens a menu beside the message field for picking files or opening a sheet for music, a drawing
 * or a place. All file entries share one hidden input, which is given its filter and mode just
 * before it is clicked and hands both files and mode to `onFiles` afterwards. The menu closes on a
 * press outside, on Escape, on the back action or when an entry is chosen, and arrow keys move
 * through its entries.
 */
import {
  Brush,
  File as FileIcon,
  Image,
  ListMusic,
  type LucideIcon,
  MapPin,
  Music,
  Paperclip,
  Video,
} from "lucide-react";
import { type KeyboardEvent, useEffect, useRef, useState } from "react";
import type { Overlay, WindowState } from "@/components/conversation/state";
import { IconButton, MaskIcon } from "@/components/kit";
import { SOUNDS } from "@/components/media/tray";
import { Cleanup, listen } from "@/platform/cleanup";
import { hideKeyboard } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBackAction } from "@/platform/viewport";
import type { Attachment } from "@/stores/conversation";
import { keepFocus } from "./pressing";

type Mode = Attachment["mode"];

/**
 * `accept` only filters what the chooser offers; an empty one lets through files of every type.
 * The mode, not the type of the file, is what `onFiles` is told.
 */
const FILES: ReadonlyArray<{ mode: Mode; label: string; icon: LucideIcon; accept: string }> = [
  { mode: "photo", label: "Фото", icon: Image, accept: "image/*" },
  { mode: "video", label: "Видео", icon: Video, accept: "video/*" },
  { mode: "audio", label: "Музыка с устройства", icon: Music, accept: SOUNDS },
  { mode: "file", label: "Файл", icon: FileIcon, accept: "" },
];

/** Not offered in secret chats, which can't encrypt them. */
const SHEETS: ReadonlyArray<{ label: string; icon: LucideIcon; overlay: Overlay }> = [
  { label: "Из моей музыки", icon: ListMusic, overlay: { kind: "my-music" } },
  { label: "Граффити", icon: Brush, overlay: { kind: "graffiti", draw: false } },
  { label: "Геопозиция", icon: MapPin, overlay: { kind: "location" } },
];

interface AttachMenuProps {
  state: WindowState;
  isSoft: boolean;
  onFiles: (files: File[], mode: Mode) => void;
}

/** What can be sent besides words. The field keeps its focus: a closing keyboard would move the menu. */
export function AttachMenu({ state, isSoft, onFiles }: AttachMenuProps) {
  const t = useT();
  const isSecret = useStore(state.conversation.kind, (kind) => kind === "secret");
  const [isOpen, setOpen] = useState(false);
  // Holds the button as well as the menu. Otherwise a press on the button would count as outside
  // and close the menu, and the click after it would open it again.
  const box = useRef<HTMLDivElement>(null);
  const chooser = useRef<HTMLInputElement>(null);
  useBackAction(isOpen, () => setOpen(false));
  useEffect(() => {
    // The listeners exist only while the menu is open, and the cleanup takes them off when it
    // closes or unmounts.
    if (!isOpen) return;
    const cleanup = new Cleanup();
    const closeOutside = ({ target }: Event) => {
      if (!box.current?.contains(target as Node)) setOpen(false);
    };
    // Caught on the way down, so a handler inside the page that stops the event can't keep the
    // menu open.
    cleanup.add(listen(document, "pointerdown", closeOutside, { capture: true }));
    cleanup.add(
      listen(window, "keydown", (event: globalThis.KeyboardEvent) => {
        // An Escape that something else has already used must not close the menu too.
        if (event.key !== "Escape" || event.defaultPrevented) return;
        event.preventDefault(); // Escape would also take the focus from the field
        setOpen(false);
      }),
    );
    return () => cleanup.run();
  }, [isOpen]);

  // The mode is kept on the input because the choice comes back later, in `onChange`, which has no
  // other way to know which entry was used.
  const chooseFiles = (mode: Mode, accept: string) => {
    const input = chooser.current!;
    input.accept = accept;
    input.dataset.mode = mode;
    input.click();
  };
  const openSheet = (overlay: Overlay) => {
    // Only sheets put the keyboard away; the file entries leave it alone.
    hideKeyboard();
    state.open(overlay);
  };
  // Files have to come first: a secret chat keeps the first 4 entries of 7 and so loses exactly
  // the sheets. An end of `undefined` keeps them all.
  const entries = [
    ...FILES.map(({ mode, accept, ...entry }) => ({ ...entry, act: () => chooseFiles(mode, accept) })),
    ...SHEETS.map(({ overlay, ...entry }) => ({ ...entry, act: () => openSheet(overlay) })),
  ].slice(0, isSecret ? FILES.length : undefined);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: arrow keys lead from the button into its menu
    <div ref={box} onKeyDown={isOpen ? moveFocus : undefined} className="relative">
      <input
        ref={chooser}
        type="file"
        multiple
        hidden
        onChange={({ currentTarget: input }) => {
          // Copied into an array first, because clearing the value below empties the input's own
          // list.
          onFiles([...(input.files ?? [])], input.dataset.mode as Mode);
          // Without this, choosing the same file again would fire no change event.
          input.value = "";
        }}
      />
      <IconButton
        label={t("Прикрепить")}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        {...keepFocus}
        onClick={() => setOpen(!isOpen)}
      >
        {isSoft ? <MaskIcon name="attach" size={22} /> : <Paperclip size={22} />}
      </IconButton>
      {isOpen && (
        <div
          role="menu"
          aria-label={t("Прикрепить")}
          data-state="open"
          className="popover-panel plate-raised focus-inside absolute bottom-full left-0 z-10 mb-3 max-h-[calc(100dvh-6rem-var(--mint-nav-space,0px))] w-max min-w-[min(14rem,100vw-3rem)] max-w-[calc(100vw-3rem)] overflow-y-auto p-1.5 [--popover-origin:bottom_left]"
        >
          {entries.map(({ label, icon: Icon, act }) => (
            <button
              key={label}
              type="button"
              role="menuitem"
              {...keepFocus}
              onClick={() => {
                // The hidden input stands outside the menu, so it is still there for `act` once
                // the menu has gone.
                setOpen(false);
                act();
              }}
              className="flex min-h-11 w-full items-center gap-3 rounded-[calc(var(--radius)-6px)] px-3 py-2 text-left text-row hover:bg-surface-3"
            >
              <Icon size={20} className="shrink-0" />
              {t(label)}
            </button>
          ))}
        </div>
      )}
    </div>
  );
}

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 };

/**
 * Other keys pass through untouched. With 7 entries, down from the last gives 7 % 7 = 0, the
 * first; up from the first gives -1 % 7 = -1, which `at` reads as the last.
 */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = STEPS[event.key];
  if (!step) return;
  event.preventDefault();
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>("[role=menuitem]")];
  const at = items.indexOf(document.activeElement as HTMLElement);
  // from the button, down leads to the first entry and up to the last
  const next = at < 0 ? (step > 0 ? 0 : -1) : (at + step) % items.length;
  items.at(next)?.focus();
}
