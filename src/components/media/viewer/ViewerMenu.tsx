/*
 * Lays a dimmed sheet of action buttons over the viewer, in the order in which `actions` lists
 * them. It keeps no state: the backdrop, each action and the cancel button call the same
 * `onClose`, and whoever mounts the menu takes it away.
 */
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { ViewerAction } from "./ImageViewer";

const ROW =
  "flex min-h-12 w-full items-center gap-3 rounded-[calc(var(--radius)-6px)] px-3 text-left text-row hover:bg-surface-3 active:bg-surface-3";

/** What can be done with the shown picture; a tap beside it closes it. */
export function ViewerMenu({ actions, onClose }: { actions: readonly ViewerAction[]; onClose: () => void }) {
  const t = useT();
  // Clicks on the rows bubble up to the backdrop too, so it answers only when it is itself the
  // target. Without that comparison, one press on an action would call `onClose` twice.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a larger target for what Escape does
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div
      className="absolute inset-0 z-20 animate-[appear_var(--transition-duration-normal)_ease-out] bg-black/40"
      onClick={(event) => event.target === event.currentTarget && onClose()}
    >
      <div className="absolute inset-x-3 bottom-[calc(var(--sab)+12px)] grid animate-[sheet-in_var(--transition-duration-normal)_var(--ease-screen)] gap-2 wide:inset-x-auto wide:top-[calc(var(--sat)+58px)] wide:right-[calc(var(--sar)+12px)] wide:bottom-auto wide:w-64 wide:animate-[grow-in_var(--transition-duration-normal)_var(--ease-normal)]">
        <ul className="plate-raised p-1.5">
          {actions.map(({ label, icon, onClick, danger }, at) => (
            <li key={label}>
              <button
                type="button"
                autoFocus={at === 0}
                onClick={() => {
                  // Closing is asked for before the action runs, so the menu goes away even when
                  // the action throws.
                  onClose();
                  onClick();
                }}
                className={classes(ROW, danger && "font-medium text-primary")}
              >
                <span className="grid w-5 shrink-0 place-items-center">{icon}</span>
                {label}
              </button>
            </li>
          ))}
        </ul>
        <button
          type="button"
          onClick={onClose}
          className="plate-raised min-h-12 text-row font-semibold wide:hidden"
        >
          {t("Отмена")}
        </button>
      </div>
    </div>
  );
}
