import { Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { leaving } from "@/server/session";

/** As the browser's own modal dialog it lies above every other and takes the whole page's keys and taps away. */
const cover = (dialog: HTMLDialogElement | null) => dialog?.showModal();

/** Covers the page from the sign-out until the wipe is done: nothing may be seen or pressed. */
export function LeavingCover() {
  const t = useT();
  if (!useStore(leaving)) return null;
  return (
    <dialog
      ref={cover}
      aria-label={t("Загрузка…")}
      // there is no way back
      onKeyDown={(event) => event.preventDefault()}
      onCancel={(event) => event.preventDefault()}
      className="fixed inset-0 grid size-full max-h-none max-w-none place-items-center bg-background text-primary"
    >
      <Spinner className="size-8" />
    </dialog>
  );
}
