import { CircleAlert, CircleCheck } from "lucide-react";
import { useEffect, useState } from "react";
import { createPortal } from "react-dom";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { standClear } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { type ToastEntry, toast, toasts } from "@/platform/toast";
import { Spinner } from "./Spinner";

interface DrawnToast {
  entry: ToastEntry;
  isLeaving: boolean;
}

/** Dismissed toasts stay drawn until they have moved out. */
function mergeDrawn(drawn: readonly DrawnToast[], entries: readonly ToastEntry[]): DrawnToast[] {
  const current = new Map(entries.map((entry) => [entry.id, entry]));
  const kept = drawn.map((shown) => {
    const entry = current.get(shown.entry.id);
    current.delete(shown.entry.id);
    return entry ? { entry, isLeaving: false } : { ...shown, isLeaving: true };
  });
  return [...kept, ...[...current.values()].map((entry) => ({ entry, isLeaving: false }))];
}

/**
 * One tap anywhere on a toast dismisses it, one on its button acts as well. Caught before any other listener and kept
 * from them: for an open dialog or menu the toast isn't "outside", and a tap on it must not close them.
 */
function takeTap(event: MouseEvent): void {
  if (!(event.target instanceof Element)) return;
  const id = event.target.closest<HTMLElement>("[data-toast]")?.dataset.toast;
  if (id === undefined) return;
  event.stopPropagation();
  const action =
    event.target.closest("[data-toast-action]") && toasts.get().find((entry) => entry.id === id)?.action;
  toast.dismiss(id);
  if (action) action.onClick();
}

/** Draws the toasts over everything; mounted once by the root. */
export function ToastHost() {
  const t = useT();
  const entries = useStore(toasts);
  const [seen, setSeen] = useState(entries);
  const [drawn, setDrawn] = useState(() => mergeDrawn([], entries));
  const [region, setRegion] = useState<HTMLElement | null>(null);
  const [isPointedAt, setPointedAt] = useState(false);
  const [isHidden, setHidden] = useState(false);
  if (seen !== entries) {
    setSeen(entries);
    setDrawn(mergeDrawn(drawn, entries));
  }

  useEffect(() => {
    if (!region) return;
    const cleanup = new Cleanup();
    cleanup.add(standClear(region, "toast"));
    cleanup.add(listen(document, "click", takeTap, { capture: true }));
    cleanup.add(listen(region, "pointerdown", (event) => event.stopPropagation()));
    // the focus stays where it is, and with it the on-screen keyboard
    cleanup.add(listen(region, "mousedown", (event) => event.preventDefault()));
    cleanup.add(listen(document, "visibilitychange", () => setHidden(document.hidden)));
    return () => cleanup.run();
  }, [region]);

  return createPortal(
    <section
      ref={setRegion}
      aria-live="polite"
      aria-label={t("Уведомления приложения")}
      data-keep-panel
      onPointerEnter={(event) => setPointedAt(event.pointerType === "mouse")}
      onPointerLeave={() => setPointedAt(false)}
      // below the headers of pages and chats, whose buttons stay in reach
      className="pointer-events-none fixed inset-x-0 top-[calc(var(--sat)+4.25rem)] z-toast mx-auto flex w-fit max-w-full flex-col items-center gap-2 px-3 transition-[translate] wide:top-[calc(var(--sat)+5.5rem)]"
    >
      {drawn.map(({ entry, isLeaving }) => (
        <ToastNote
          key={entry.id}
          entry={entry}
          isLeaving={isLeaving}
          isHeld={isPointedAt || isHidden}
          onGone={() =>
            setDrawn((list) => list.filter((shown) => !(shown.isLeaving && shown.entry.id === entry.id)))
          }
        />
      ))}
    </section>,
    document.body,
  );
}

const ICONS = {
  plain: null,
  success: <CircleCheck size={20} className="shrink-0 text-success" />,
  error: <CircleAlert size={20} className="shrink-0 text-destructive" />,
  loading: <Spinner className="text-primary" />,
};

function ToastNote(props: { entry: ToastEntry; isLeaving: boolean; isHeld: boolean; onGone: () => void }) {
  const { entry, isLeaving, isHeld } = props;
  const { id, shown, duration = Number.POSITIVE_INFINITY } = entry;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a toast shown again starts its time anew
  useEffect(() => {
    if (isLeaving || isHeld || !Number.isFinite(duration)) return;
    return after(duration, () => toast.dismiss(id));
  }, [id, shown, duration, isLeaving, isHeld]);

  return (
    <div
      data-toast={id}
      data-leaving={isLeaving || undefined}
      role={entry.kind === "error" ? "alert" : undefined}
      onAnimationEnd={() => isLeaving && props.onGone()}
      className="toast-note plate-raised pointer-events-auto flex min-h-11 max-w-105 cursor-pointer flex-wrap items-center justify-end gap-x-3 px-4 py-2.5 text-row select-none"
    >
      {/* with large text the button stands below: beside it the words would become a column of letters */}
      <div className="flex max-w-full min-w-min flex-[1_1_0] items-center gap-3 wrap-break-word">
        {ICONS[entry.kind]}
        <div className="min-w-0">
          <p className="font-medium">{entry.text}</p>
          {entry.description && (
            <p className="line-clamp-6 whitespace-pre-line text-small text-muted-foreground">
              {entry.description}
            </p>
          )}
        </div>
      </div>
      {entry.action && (
        <button
          type="button"
          data-toast-action
          className="press touch-area -mr-1.5 shrink-0 rounded-control px-2.5 py-1 font-semibold text-primary hover:bg-primary/8"
        >
          {entry.action.label}
        </button>
      )}
    </div>
  );
}
