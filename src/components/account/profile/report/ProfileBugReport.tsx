/*
 * Builds a bug report from a description, an optional screenshot and an optional app log, and
 * sends it. Description and screenshot live in the shared report store and so outlast this screen;
 * the log is component state, edited by LogCard and handed to submitProfileBugReport. Pictures
 * come by paste or from the file field, and both ways end in attach. A successful send thanks the
 * user and then leaves the page.
 */
import { Bug, Camera, FileText, X } from "lucide-react";
import { type ChangeEvent, useEffect, useRef, useState } from "react";
import {
  Button,
  Card,
  HeaderButton,
  IconButton,
  MaskIcon,
  SettingsCard,
  SettingsLabel,
  SettingsNote,
  SettingsPage,
  SettingsRow,
  SettingsSwitch,
  TextArea,
  useBusy,
  useNextButton,
} from "@/components/kit";
import { pastedFiles } from "@/components/media/tray";
import { listen } from "@/platform/cleanup";
import { config } from "@/platform/config";
import { takeFiles, useFileUrl } from "@/platform/files";
import { isPhoneApp } from "@/platform/host";
import { plural, useT } from "@/platform/i18n";
import { formatAppLog } from "@/platform/log";
import { useStore } from "@/platform/store";
import { cutText } from "@/platform/text";
import { toast } from "@/platform/toast";
import { useSoftStyle } from "@/stores/theme";
import { useLeavePage } from "../leaving";
import { useNativeBuild } from "../native-build";
import { report, submitProfileBugReport } from "./sending";

/**
 * Applied through cutText on each change, before the text reaches the store.
 */
const LONGEST = 4000;

/**
 * Spreads the current report so that the typed description survives. An earlier picture is
 * replaced: a report holds one at most.
 */
const attach = (file: File): void => report.set((now) => ({ ...now, screenshot: { file } }));

/**
 * Asked anew on each call, and called only while rendering, so the hints follow a changed pointer
 * at the next render.
 */
const isTouched = (): boolean => matchMedia("(pointer: coarse)").matches;

/** A picture on the clipboard belongs to the report, wherever it is pasted. */
function usePastedScreenshot(): void {
  // Listening on the window catches a paste with the focus outside the text field too. The empty
  // dependency list suffices because attach works on the module's store and not on values of one
  // render.
  useEffect(
    () =>
      listen(window, "paste", (event: ClipboardEvent) => {
        // Takes the first image only. A paste without one returns before preventDefault, so
        // ordinary text still lands in the field.
        const image = pastedFiles(event.clipboardData).find(({ type }) => type.startsWith("image/"));
        if (!image) return;
        event.preventDefault();
        // A nameless picture is wrapped in a new file with a name and the same type; one that has
        // a name goes on unchanged.
        attach(image.name ? image : new File([image], "screenshot.png", { type: image.type }));
      }),
    [],
  );
}

/** Tells the developers what went wrong. */
export default function ProfileBugReport() {
  const t = useT();
  const isSoft = useSoftStyle();
  const leave = useLeavePage();
  const nativeBuild = useNativeBuild();
  const { description, screenshot } = useStore(report);
  /** As it is shown and sent; null when it stays here. */
  const [log, setLog] = useState<string | null>(formatAppLog);
  const [isSending, run] = useBusy();
  usePastedScreenshot();

  const send = () => {
    // Blank text counts as none, since spaces and line breaks trim to nothing. A screenshot alone
    // is enough to send, a log alone is not.
    if (!description.trim() && !screenshot) {
      toast.error(t("Опиши проблему или приложи скриншот"));
      return;
    }
    void run(async () => {
      // The thanks and the leaving wait for this call, so a rejection skips both. The store is
      // emptied only after the upload succeeded, which keeps text and picture for another try.
      await submitProfileBugReport(log, nativeBuild);
      toast.success(t("Спасибо, репорт ушёл"));
      leave();
    }, "Не удалось отправить");
  };

  const { appVersion: version, appBuild } = config;
  // The phone app's number is added only when it differs: appBuild "41" with native "40" gives
  // "41, 40", while "41" with "41", or with null, gives just "41".
  const build = nativeBuild && nativeBuild !== appBuild ? `${appBuild}, ${nativeBuild}` : appBuild;
  // The shortcut's note is left out in the phone app, and in the soft style on a coarse pointer.
  // The other style shows it on touch screens as well.
  const hotkey = !isPhoneApp() && !(isSoft && isTouched());
  return (
    <SettingsPage
      title={t("Сообщить о проблеме")}
      right={
        <HeaderButton disabled={isSending} onClick={send}>
          {t(isSending ? "Отправляю…" : "Отправить")}
        </HeaderButton>
      }
    >
      <SettingsLabel>{t("Что случилось")}</SettingsLabel>
      <TextArea
        aria-label={t("Что случилось")}
        rows={isSoft ? 2 : 5}
        value={description}
        placeholder={t(
          isTouched()
            ? "Что делал, что ожидал, что произошло"
            : "Что делал, что ожидал, что произошло. Скриншот можно вставить через Ctrl+V",
        )}
        onChange={(event) =>
          report.set((now) => ({ ...now, description: cutText(event.target.value, LONGEST) }))
        }
        className={isSoft ? "min-h-16 max-h-[260px] bg-card" : "min-h-32 bg-card"}
      />
      <SettingsLabel>{t("Скриншот")}</SettingsLabel>
      <ScreenshotField file={screenshot?.file ?? null} />
      <LogCard log={log} onChange={setLog} />
      <SettingsNote>
        {!isSoft && <Bug aria-hidden size={14} className="mr-1.5 inline align-[-2px]" />}
        {t(
          "Репорт увидят только разработчики. Вместе с ним уходят версия {version} (сборка {build}), платформа и модель устройства.",
          { version, build },
        )}
      </SettingsNote>
      {hotkey && (
        <SettingsNote>
          {t("На компьютере: Ctrl/⌘+Shift+B отправит лог откуда угодно — даже если интерфейс сломался.")}
        </SettingsNote>
      )}
    </SettingsPage>
  );
}

/**
 * Shows either the picture with a button to remove it, or the button for choosing one. Both
 * choosing and removing write to the report store, and the new file comes back down as a prop.
 */
function ScreenshotField({ file }: { file: File | null }) {
  const t = useT();
  const isSoft = useSoftStyle();
  const field = useRef<HTMLInputElement>(null);
  const url = useFileUrl(file);
  const { place, pressedAt } = useNextButton(file);
  const pick = (event: ChangeEvent<HTMLInputElement>) => {
    // When no file comes out of the event, the report stays as it was.
    const [picked] = takeFiles(event);
    if (picked) attach(picked);
  };
  return (
    <div ref={place} tabIndex={-1} className="grid">
      {file ? (
        <Card className="relative grid min-h-24 place-items-center overflow-hidden">
          {url && <img src={url} alt={t("Скриншот")} className="max-h-64 max-w-full object-contain" />}
          <IconButton
            label={t("Убрать скриншот")}
            variant="pill"
            onClick={() => {
              pressedAt.current = 0;
              report.set((now) => ({ ...now, screenshot: null }));
            }}
            className="absolute top-2.5 right-2.5 size-9"
          >
            <X size={17} />
          </IconButton>
        </Card>
      ) : (
        <Button
          variant="secondary"
          onClick={() => {
            pressedAt.current = 0;
            // The file input itself is hidden, so the visible button passes its click on to it.
            field.current?.click();
          }}
        >
          {isSoft ? <MaskIcon name="gallery" size={18} /> : <Camera size={18} />}
          {t("Выбрать из галереи")}
        </Button>
      )}
      <input ref={field} type="file" accept="image/*" hidden onChange={pick} />
    </div>
  );
}

/** The log is written down when it is switched on or looked at: what one reads is what goes out. */
function LogCard({ log, onChange }: { log: string | null; onChange: (log: string | null) => void }) {
  const t = useT();
  const isSoft = useSoftStyle();
  // Kept apart from the switch: turning the log off while it is open hides the text, and turning
  // it on again shows it straight away, newly written.
  const [isShown, setShown] = useState(false);
  // An empty log counts as 0 lines, where splitting it would give 1; "a\nb" gives 2. Empty is
  // still not null: it keeps the switch on and is sent, while null sends no log.
  const lines = log ? log.split("\n").length : 0;
  const toggle = () => {
    // Only opening takes a new log. Hiding leaves the parent's text alone.
    if (!isShown) onChange(formatAppLog());
    setShown(!isShown);
  };
  return (
    <SettingsCard className="mt-4">
      <SettingsSwitch
        leading={isSoft ? <MaskIcon name="rowLog" size={19} /> : undefined}
        icon={FileText}
        label={t("Приложить лог приложения")}
        hint={
          log === null
            ? t("Без лога разобраться сложнее")
            : plural(
                lines,
                "{n} строка за эту сессию · без текстов сообщений и паролей",
                "{n} строки за эту сессию · без текстов сообщений и паролей",
                "{n} строк за эту сессию · без текстов сообщений и паролей",
              )
        }
        checked={log !== null}
        onCheckedChange={(isOn) => onChange(isOn ? formatAppLog() : null)}
      />
      {log !== null && (
        <SettingsRow
          label={t(isShown ? "Скрыть лог" : "Посмотреть, что уйдёт")}
          trailing={null}
          onClick={toggle}
        />
      )}
      {log !== null && isShown && (
        <pre className="focus-inside max-h-72 overflow-auto px-4 py-3 text-tiny whitespace-pre-wrap [overflow-wrap:anywhere] select-text">
          {log || t("(пока пусто)")}
        </pre>
      )}
    </SettingsCard>
  );
}
