/*
 * Shows a strip that offers a newer version and lets the user get it in one of two ways.
 * `useOffering` tells what the desktop shell's own updater is at, or which version the servers
 * name; the updater wins when both are there, and with neither nothing is drawn. Both ways share
 * one strip and one download button. Closing hands the version back to `useOffering`, which
 * remembers it, and failures are told in toasts.
 */
import { Download, RotateCw, X } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { Button, classes, IconButton } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { desktopBridge } from "@/platform/host";
import { translate, translateInContext, useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { type AppUpdateOffer, installAppUpdate, updateErrorText } from "@/stores/updates";
import { type ShellUpdate, useOffering } from "./offering";

export interface UpdateBannerProps {
  /** Rounded corners, for the place in the chat list's header. */
  rounded?: boolean;
}

/** Long enough to write down where the installer lies. */
const FAILURE_MS = 12_000;

/** The banner appears by itself and moves what is below: a press within this time was meant for something else. */
const SETTLE_MS = 500;

/**
 * A function rather than a constant, so that the text is translated when it is drawn and not when
 * the module loads.
 */
const news = () => translate("Вжух — и новая версия, закачаешься");

/**
 * Missing or empty notes are filtered out together with their dash: version "2" with notes "новые
 * звуки" gives "Версия 2 — новые звуки", with empty notes just "Версия 2".
 */
const describe = ({ version, notes }: { version: string; notes?: string }): string =>
  [translate("Версия {version}", { version }), notes].filter(Boolean).join(" — ");

/** Offers a newer version of the app, gets it where the host can, and tells how far that is. */
export default function UpdateBanner({ rounded }: UpdateBannerProps) {
  useT();
  const { update, offer, dismiss } = useOffering();
  if (update) return <Updater rounded={rounded} update={update} onDismiss={dismiss} />;
  return offer && <Offer rounded={rounded} offer={offer} onDismiss={dismiss} />;
}

interface PartProps extends UpdateBannerProps {
  /**
   * Only one version is remembered as dismissed, so closing version 3 replaces version 2, and a
   * version with another number is offered again.
   */
  onDismiss: (version: string) => void;
}

/** What the shell's own updater is at. */
function Updater({ update, onDismiss, rounded }: PartProps & { update: ShellUpdate }) {
  // A missing bridge or method gives undefined and a rejected call gives null; both end in the
  // same toast as an answer that isn't ok. Success is silent here, because progress arrives as new
  // states of `update`.
  const download = async () => {
    const answer = await desktopBridge()
      ?.downloadUpdate?.()
      .catch(() => null);
    if (!answer?.ok) toast.error(translate("Не удалось скачать обновление"));
  };
  // Comes first because the two states below are described and dismissed by their version. This
  // strip gets no `onClose`, so it can't be closed during the download.
  if (update.state === "downloading") {
    const { percent } = update;
    return <Strip rounded={rounded} title={news()} line={translate("Качаю… {percent}%", { percent })} />;
  }
  const { version } = update;
  const close = () => onDismiss(version);
  if (update.state === "available") {
    return (
      <Strip rounded={rounded} title={news()} line={describe(update)} onClose={close}>
        <DownloadButton label={translateInContext("update", "Обновить")} onDownload={download} />
      </Strip>
    );
  }
  // Only "downloaded" is left at this point. Closing the strip tells the shell nothing; it just
  // stores the version as dismissed.
  const line = translate("Версия {version} установится при перезапуске", { version });
  return (
    <Strip rounded={rounded} title={translate("Обновление готово")} line={line} onClose={close}>
      <Button size="small" onClick={() => desktopBridge()?.applyUpdate?.()}>
        <RotateCw aria-hidden size={16} />
        {translate("Перезапустить")}
      </Button>
    </Strip>
  );
}

/**
 * The outcome arrives as a value and is turned into a toast. A failure stays for 12 seconds, and a
 * result without a case here shows nothing.
 */
async function install(offer: AppUpdateOffer): Promise<void> {
  const result = await installAppUpdate(offer);
  switch (result.result) {
    case "installer":
      toast.success(translate("Установщик запущен — следуй подсказкам"));
      break;
    case "restart":
      toast.success(translate("Обновление установлено — перезапускаюсь"));
      break;
    case "cancelled":
      toast(translate("Установка отменена"));
      break;
    case "error":
      toast.error(updateErrorText(result), { duration: FAILURE_MS });
  }
}

/** A version that the servers name. */
function Offer({ offer, onDismiss, rounded }: PartProps & { offer: AppUpdateOffer }) {
  // On the desktop the button needs a file to install, so without `fileUrl` the strip only tells
  // the news. Elsewhere the button is there with or without a file.
  const { desktop, fileUrl, version } = offer;
  const label = desktop ? translateInContext("update", "Обновить") : translate("Скачать");
  return (
    <Strip rounded={rounded} title={news()} line={describe(offer)} onClose={() => onDismiss(version)}>
      {(fileUrl || !desktop) && <DownloadButton label={label} onDownload={() => install(offer)} />}
    </Strip>
  );
}

/**
 * Disabled while the download runs, so that a second press can't start another. It is freed once
 * the promise resolves; `download` turns a rejected call into a null answer, so it resolves then
 * too.
 */
function DownloadButton({ label, onDownload }: { label: string; onDownload: () => Promise<void> }) {
  const [isRunning, setRunning] = useState(false);
  const run = async () => {
    setRunning(true);
    await onDownload();
    setRunning(false);
  };
  return (
    <Button size="small" disabled={isRunning} onClick={() => void run()}>
      <Download aria-hidden size={16} />
      {isRunning ? translate("Качаю…") : label}
    </Button>
  );
}

interface StripProps extends UpdateBannerProps {
  title: string;
  line: string;
  /** Without it there is no button to close the strip. */
  onClose?: () => void;
  children?: ReactNode;
}

/**
 * Presses pass through the strip for its first 500 ms; the keyboard isn't held back. The time
 * counts from mounting: `Updater` keeps the same strip from one state to the next, so its later
 * buttons don't wait again.
 */
function Strip({ rounded, title, line, onClose, children }: StripProps) {
  const [isNew, setNew] = useState(true);
  useEffect(() => after(SETTLE_MS, () => setNew(false)), []);
  return (
    <section
      aria-label={title}
      className={classes(
        "flex shrink-0 items-center gap-2 bg-accent-soft py-2 pr-1.5 pl-4 text-foreground",
        rounded ? "mt-2 rounded-card" : "border-b border-divider",
        isNew && "pointer-events-none",
      )}
    >
      <div className="min-w-0 flex-1">
        <p className="line-clamp-2 text-row font-semibold text-balance">{title}</p>
        <p className="truncate text-small text-muted-foreground">{line}</p>
      </div>
      {children}
      {onClose && (
        <IconButton label={translate("Закрыть")} onClick={onClose}>
          <X size={18} />
        </IconButton>
      )}
    </section>
  );
}
