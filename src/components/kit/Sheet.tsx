import type { LucideIcon } from "lucide-react";
import { type ReactNode, useEffect, useRef } from "react";
import { useT } from "@/platform/i18n";
import { IconButton } from "./Button";
import { classes } from "./classes";
import { Dialog, DialogContent, type DialogContentProps, DialogTitle } from "./Dialog";
import { focusSheet } from "./focus-sheet";
import type { IconName } from "./icons";
import { MaskIcon } from "./MaskIcon";
import { useSwipeToClose } from "./swipe-to-close";

export interface SheetProps extends Omit<DialogContentProps, "title" | "withClose"> {
  title: ReactNode;
  icon?: LucideIcon | IconName;
  onClose: () => void;
  /** False lets it slide out, where its owner keeps it mounted. */
  open?: boolean;
}

/** Tells that a bottom sheet can be drawn down. */
export const SheetGrip = () => (
  <span
    aria-hidden
    className="absolute inset-x-0 top-2 mx-auto block h-1 w-9 rounded-pill bg-ink/20 wide:hidden"
  />
);

/** A dialog that is open for as long as it is mounted: its title stays in sight, and a finger draws it down. */
export function Sheet({
  title,
  icon: Icon,
  onClose,
  open = true,
  className,
  children,
  ...props
}: SheetProps) {
  const t = useT();
  const sheet = useSwipeToClose(onClose);
  return (
    <Dialog open={open} onOpenChange={onClose}>
      <DialogContent
        ref={sheet}
        onOpenAutoFocus={focusSheet}
        {...props}
        withClose={false}
        className={classes("gap-4 pt-0 outline-none wide:pt-0", className)}
      >
        <header className="sticky top-0 z-10 -mx-edge flex items-center gap-2.5 [background:inherit] px-edge pt-5 pb-1 wide:-mx-6 wide:px-6">
          <SheetGrip />
          {typeof Icon === "string" ? (
            <MaskIcon name={Icon} size={22} className="text-primary" />
          ) : (
            Icon && <Icon size={22} aria-hidden className="shrink-0 text-primary" />
          )}
          <DialogTitle className="min-w-0 flex-1 [overflow-wrap:anywhere]">{title}</DialogTitle>
          <IconButton label={t("Закрыть")} onClick={onClose} className="-mr-2 text-muted-foreground">
            <MaskIcon name="close" size={20} />
          </IconButton>
        </header>
        {children}
      </DialogContent>
    </Dialog>
  );
}

/** Closes this sheet and no other: an answer that comes after it has gone would close what was opened since. */
export function useOwnClose(onClose: () => void): () => void {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return () => {
    if (isShown.current) onClose();
  };
}
