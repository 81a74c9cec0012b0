import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";

interface ToastOptions {
  /** A toast with the id of a visible one replaces it. */
  id?: string;
  description?: string;
  /** How long it stays, ms; Infinity until somebody dismisses it. */
  duration?: number;
  action?: { label: string; onClick: () => void };
  /** Called when the toast is gone, by a tap or because its time was over. */
  onDismiss?: () => void;
}

export interface ToastEntry extends ToastOptions {
  id: string;
  kind: "plain" | "success" | "error" | "loading";
  text: string;
  /** Rises with every showing, so that a replaced toast starts its time anew. */
  shown: number;
}

const DURATION_MS = { plain: 3000, success: 3000, error: 5000, loading: Number.POSITIVE_INFINITY };

/** More would cover the screen: the oldest one that has a time limit is removed. */
const MAX_SHOWN = 4;

/** The toasts on screen, oldest first; the kit's toast host draws them. */
export const toasts = createStore<readonly ToastEntry[]>([]);

let counter = 0;

function show(kind: ToastEntry["kind"], text: string, options: ToastOptions = {}): string {
  counter += 1;
  const id = options.id ?? `toast-${counter}`;
  const entry: ToastEntry = { duration: DURATION_MS[kind], ...options, id, kind, text, shown: counter };
  toasts.set((list) => {
    const at = list.findIndex((shown) => shown.id === id);
    if (at >= 0) return list.with(at, entry);
    const passing = list.findIndex((shown) => shown.duration !== Number.POSITIVE_INFINITY);
    const rest = list.length >= MAX_SHOWN && passing >= 0 ? list.toSpliced(passing, 1) : list;
    return [...rest, entry];
  });
  return id;
}

/** Shows a short note over everything. The text is already translated. */
export const toast = Object.assign((text: string, options?: ToastOptions) => show("plain", text, options), {
  success: (text: string, options?: ToastOptions) => show("success", text, options),
  error: (text: string, options?: ToastOptions) => show("error", text, options),
  loading: (text: string, options?: ToastOptions) => show("loading", text, options),
  dismiss(id: string) {
    const gone = toasts.get().find((entry) => entry.id === id);
    if (!gone) return;
    toasts.set((list) => list.filter((entry) => entry !== gone));
    gone.onDismiss?.();
  },
});

/** Says why something failed: in the server's words where it has some, else with this text. */
export function toastFailure(error: unknown, text: string): void {
  toast.error((error instanceof Error && error.message) || translate(text));
}
