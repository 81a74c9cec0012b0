/*
 * Lays a full-screen dialog with one of two legal texts over the page and gives the focus back
 * when it goes. It has no closed state of its own: it is open as long as it is mounted, so onClose
 * has to make the owner remove it.
 */
import { Dialog } from "radix-ui";
import { useState } from "react";
import { LegalView } from "@/components/shell/legal";
import { useT } from "@/platform/i18n";
import { useBackAction } from "@/platform/viewport";

interface LegalLayerProps {
  kind: "terms" | "privacy";
  onClose: () => void;
}

/** A legal text over the sign-in page, which waits below as it was. */
export default function LegalLayer({ kind, onClose }: LegalLayerProps) {
  const t = useT();
  useBackAction(true, onClose);
  // read before the text takes the focus
  const [opener] = useState(() => document.activeElement);
  return (
    <Dialog.Root open onOpenChange={onClose}>
      <Dialog.Portal>
        <Dialog.Content
          aria-describedby={undefined}
          onCloseAutoFocus={(event) => {
            event.preventDefault();
            // The active element can be null or something other than an HTML element, and then no
            // focus is moved.
            if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
          }}
          className="fixed inset-0 z-legal bg-background"
        >
          <Dialog.Title className="sr-only">
            {kind === "terms" ? t("правила") : t("политика конфиденциальности")}
          </Dialog.Title>
          <LegalView kind={kind} onClose={onClose} />
        </Dialog.Content>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
