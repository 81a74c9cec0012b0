/*
 * Covers the client with a dialog until the user accepts the terms or logs out. Accepting sends
 * the request and hands its reply to onAccepted. The legal texts open inside the same dialog, and
 * meanwhile the gate's own content is hidden rather than removed, so that the link that opened a
 * text is still there to get the focus back.
 */
import { Dialog } from "radix-ui";
import { type MouseEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { APP_LOGO_URL, Button } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { useBackAction } from "@/platform/viewport";
import { api } from "@/server/api";
import { APP_NAME } from "./constants";
import type { TermsGateProps } from "./gate";
import { type LegalKind, LegalView } from "./LegalView";
import { TextLink } from "./TextLink";

export default function GateScreen({ onAccepted, onLogout }: TermsGateProps) {
  const t = useT();
  const [isBusy, setBusy] = useState(false);
  const [openDocument, setOpenDocument] = useState<LegalKind | null>(null);
  const running = useRef<AbortController>(null);
  // An unmount for whatever reason counts as an abort, so that a late reply doesn't reach
  // onAccepted.
  useEffect(() => () => running.current?.abort(), []);

  const opener = useRef<HTMLElement>(null);
  const open = (kind: LegalKind) => (event: MouseEvent<HTMLElement>) => {
    // currentTarget is the link that holds the handler, even when the click lands on something
    // inside it.
    opener.current = event.currentTarget;
    setOpenDocument(kind);
  };
  // Serves the document's own close, the Escape key and going back. With no document open it
  // changes nothing, and the dialog's open prop is constant, so none of these dismisses the gate.
  const closeDocument = () => setOpenDocument(null);
  useLayoutEffect(() => {
    // Runs after the commit that shows the gate again, because a hidden link can't take the focus.
    // At the first render there is no opener yet, so nothing is focused.
    if (openDocument === null) opener.current?.focus();
  }, [openDocument]);
  // also without a document: else going back would close the chat behind the gate
  useBackAction(true, closeDocument);

  const accept = async () => {
    // The signal isn't given to the request: an abort leaves the call running and only makes its
    // outcome ignored. Each attempt has its own controller, so an earlier abort can't silence a
    // later one.
    const { signal } = (running.current = new AbortController());
    setBusy(true);
    // Both handlers go into one then, so the toast is for a failed request and not for an error
    // thrown by onAccepted.
    await api.acceptTerms().then(
      (reply) => {
        // signed out meanwhile: the reply would put the profile back on this device
        if (!signal.aborted) onAccepted(reply);
      },
      (error: unknown) => {
        if (!signal.aborted) toastFailure(error, "Не получилось");
      },
    );
    // After a failed request this enables the button again for another try.
    setBusy(false);
  };

  const decline = () => {
    // Aborts before logging out, so that a reply that comes during the logout is already ignored.
    // The decline button stays enabled while accepting is busy, which makes this order matter.
    running.current?.abort();
    onLogout();
  };

  return (
    <Dialog.Root open>
      <Dialog.Portal>
        <Dialog.Content
          aria-describedby={undefined}
          onOpenAutoFocus={(event) => {
            // focuses the layer: its first link would look chosen
            event.preventDefault();
            (event.currentTarget as HTMLElement).focus();
          }}
          onEscapeKeyDown={closeDocument}
          className="fixed inset-0 z-gate overflow-y-auto bg-background"
        >
          {openDocument && <LegalView kind={openDocument} onClose={closeDocument} />}
          <div
            hidden={openDocument !== null}
            className="flex min-h-full flex-col items-center justify-center px-edge pt-[calc(var(--sat)+24px)] pb-[calc(var(--sab)+24px)]"
          >
            <div className="flex w-full max-w-105 flex-col gap-4">
              <img src={APP_LOGO_URL} alt="" className="mb-1 size-16" />
              <Dialog.Title className="text-large font-bold text-balance">
                {t("Правила {name}", { name: APP_NAME })}
              </Dialog.Title>
              <p className="text-body leading-normal text-pretty">
                {t(
                  "У нас правила и политика конфиденциальности. Коротко: нулевая терпимость к недопустимому контенту, угрозам и оскорблениям. На любое сообщение, пост или человека можно пожаловаться и заблокировать его, а нарушителей модераторы удаляют в течение суток.",
                )}
              </p>
              <p className="text-body leading-normal text-pretty">
                {t("Полный текст:")} <TextLink onClick={open("terms")}>{t("правила")}</TextLink> {t("и")}{" "}
                <TextLink onClick={open("privacy")}>{t("политика конфиденциальности")}</TextLink>.
              </p>
              <div className="mt-4 flex flex-col gap-2">
                <Button disabled={isBusy} onClick={accept}>
                  {isBusy ? t("Сохраняю…") : t("Мне есть 17, принимаю")}
                </Button>
                <Button variant="ghost" onClick={decline}>
                  {t("Не принимаю — выйти")}
                </Button>
              </div>
            </div>
          </div>
        </Dialog.Content>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
