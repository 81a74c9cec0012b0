/*
 * Lets the user pick a screen or window when the desktop shell asks for one, and sends the answer
 * back over the bridge. A request from the shell becomes an offer, the offer mounts a dialog, and
 * sharing or cancelling answers the shell and clears the offer. Selection lives in the dialog and
 * starts afresh with each mount, while the wish for sound is remembered in storage. Where the
 * bridge is absent, no offer comes and nothing is rendered.
 */
import { AppWindow, Monitor, Volume2 } from "lucide-react";
import { useEffect, useState } from "react";
import {
  Button,
  CheckBox,
  classes,
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
  DialogTitle,
} from "@/components/kit";
import { desktopBridge, type ScreenSource } from "@/platform/host";
import { translateInContext, useT } from "@/platform/i18n";
import { readStored, writeStored } from "@/platform/storage";

/**
 * Holds "1" or "0"; see the reading in Picker for what a missing value means.
 */
const SOUND_KEY = "velk:screen-audio";

interface Offer {
  /** Each request begins anew, also with the same sources. */
  nth: number;
  sources: readonly ScreenSource[];
  /** The computer's sound can go along. */
  audio: boolean;
}

/** The desktop shell has no chooser of its own: it asks here which screen or window goes into the call. */
export function ScreenPicker() {
  // Null while the shell is waiting for no answer, and then no dialog is shown.
  const [offer, setOffer] = useState<Offer | null>(null);
  useEffect(
    () =>
      desktopBridge()?.onScreenPick?.((sources, { audio }) =>
        setOffer((last) => ({ nth: (last?.nth ?? 0) + 1, sources, audio: audio === true })),
      ),
    [],
  );
  // A null id means cancelled; sound is off unless the caller asks for it.
  const answer = (id: string | null, withSound = false) => {
    // also answers a cancel: the page would wait for the screen for ever
    desktopBridge()?.pickScreen?.(id, withSound);
    setOffer(null);
  };
  // The key makes a request that arrives while the dialog is open start over: nth goes from 1 to
  // 2, React mounts a new Picker, and the old selection is gone.
  return offer && <Picker key={offer.nth} offer={offer} onAnswer={answer} />;
}

interface PickerProps {
  offer: Offer;
  onAnswer: (id: string | null, withSound?: boolean) => void;
}

function Picker({ offer: { sources, audio }, onAnswer }: PickerProps) {
  const t = useT();
  // Prefers the first screen even if windows come before it, then takes the first source of any
  // kind. With no sources it is null, which disables the share button.
  const [chosen, setChosen] = useState((sources.find(({ screen }) => screen) ?? sources[0])?.id ?? null);
  // Only a stored "0" switches the sound off, so it is on for somebody who has never touched the
  // box.
  const [withSound, setWithSound] = useState(() => readStored(SOUND_KEY) !== "0");
  // Stays false until the shell says "denied" or "restricted". A bridge without this question, or
  // a failed one, shows no warning, and the sources can be chosen either way.
  const [isForbidden, setForbidden] = useState(false);
  useEffect(() => {
    void desktopBridge()
      ?.screenAccess?.()
      .then((access) => setForbidden(access === "denied" || access === "restricted"))
      .catch(() => {});
  }, []);
  const screens = sources.filter(({ screen }) => screen);
  const windows = sources.filter(({ screen }) => !screen);
  // Ignores a null id, which is what Enter outside a source gives. The remembered wish for sound
  // counts only if this offer allows it: with audio false the answer is false even when the box
  // was last ticked.
  const share = (id: string | null) => id && onAnswer(id, audio && withSound);
  // An empty list yields no heading. A lone screen is labelled as the entire screen; from two on,
  // each keeps its own name so that they can be told apart.
  const section = (title: string, list: readonly ScreenSource[]) =>
    list.length > 0 && (
      <section>
        <h3 className="mb-2 text-small font-semibold text-muted-foreground">{title}</h3>
        <div className="grid grid-cols-2 gap-2 wide:grid-cols-3">
          {list.map((source) => (
            <Source
              key={source.id}
              source={source}
              name={source.screen && screens.length === 1 ? t("Весь экран") : source.name}
              isChosen={source.id === chosen}
              onChoose={() => setChosen(source.id)}
              onShare={() => share(source.id)}
            />
          ))}
        </div>
      </section>
    );
  // The dialog is open for as long as it is mounted, so a change of its open state can only be a
  // wish to close, and that is answered as a cancel.
  return (
    <Dialog open onOpenChange={() => onAnswer(null)}>
      <DialogContent
        data-call-part
        scrimClassName="z-call"
        className="z-call grid-rows-[auto_minmax(0,1fr)_auto] overflow-hidden wide:max-w-180"
        onOpenAutoFocus={(event) => {
          // Finds the preselected source by its pressed state, which Source sets from isChosen.
          const source = (event.currentTarget as HTMLElement).querySelector<HTMLElement>(
            "[aria-pressed=true]",
          );
          // With nothing to choose from, the dialog's usual focus is left alone.
          if (!source) return;
          // Keeps the dialog from moving the focus to its own first pick afterwards.
          event.preventDefault();
          // Puts the keyboard on the preselected source, so Enter can share it at once. Enter goes
          // by focus and not by selection: after tabbing to another source, that one is shared.
          source.focus();
        }}
        onKeyDown={({ key, target }) => {
          // shares the source in focus; on "Отмена", which is no source, Enter cancels
          if (key === "Enter") share((target as HTMLElement).dataset.source ?? null);
        }}
      >
        <DialogHeader>
          <DialogTitle>{t("Что показать")}</DialogTitle>
        </DialogHeader>
        {/* scrolls alone: among thirty windows the buttons below must be in sight */}
        <div className="-mx-2 grid gap-5 overflow-y-auto overscroll-contain px-2">
          {isForbidden && (
            <div className="grid gap-2 rounded-card bg-ink/5 p-3 text-small">
              {t(
                "macOS не даёт OVK записывать экран — собеседник увидит только обои. Разрешите в Системных настройках → Конфиденциальность и безопасность → Запись экрана и перезапустите OVK.",
              )}
              <Button
                size="small"
                variant="secondary"
                onClick={() => desktopBridge()?.openScreenSettings?.()}
              >
                {t("Открыть настройки")}
              </Button>
            </div>
          )}
          {section(t("Экраны"), screens)}
          {section(t("Окна"), windows)}
          {sources.length === 0 && (
            <p className="py-6 text-center text-muted-foreground">
              {t("Нечего показать: система не отдала ни экранов, ни окон")}
            </p>
          )}
        </div>
        <DialogFooter>
          {audio && (
            <CheckBox
              checked={withSound}
              onCheckedChange={(isOn) => {
                setWithSound(isOn);
                // Written at the moment of the change, so the wish is kept even if the dialog is
                // then cancelled.
                writeStored(SOUND_KEY, isOn ? "1" : "0", "device");
              }}
              className="order-last wide:order-none wide:mr-auto wide:self-center"
            >
              <span
                className="flex items-center gap-2"
                title={t("Собеседники услышат звук компьютера — видео, музыку, игру")}
              >
                <Volume2 size={18} aria-hidden />
                {t("Звук компьютера")}
              </span>
            </CheckBox>
          )}
          <Button variant="secondary" onClick={() => onAnswer(null)}>
            {t("Отмена")}
          </Button>
          <Button disabled={chosen === null} onClick={() => share(chosen)}>
            {translateInContext("call", "Показать")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}

interface SourceProps {
  source: ScreenSource;
  name: string;
  isChosen: boolean;
  onChoose: () => void;
  onShare: () => void;
}

/**
 * One tile of the grid: a click selects it, a double click shares it without the button below. The
 * id in data-source is what the dialog's key handler reads from the focused element, so it must
 * stay on the button itself.
 */
function Source({ source: { id, thumb, icon, screen }, name, isChosen, onChoose, onShare }: SourceProps) {
  // Stands in for the picture when the source comes without a thumbnail.
  const Sign = screen ? Monitor : AppWindow;
  return (
    <button
      type="button"
      data-source={id}
      aria-pressed={isChosen}
      onClick={onChoose}
      onDoubleClick={onShare}
      className={classes(
        "press grid gap-1.5 rounded-card border-2 p-1.5 text-left",
        isChosen ? "border-primary" : "border-transparent hover:bg-ink/4",
      )}
    >
      <span className="grid aspect-video place-items-center overflow-hidden rounded-[10px] bg-surface-3">
        {thumb ? <img src={thumb} alt="" className="size-full object-contain" /> : <Sign size={32} />}
      </span>
      <span className="flex min-w-0 items-center gap-1.5 text-small">
        {icon && <img src={icon} alt="" className="size-4" />}
        <span className="truncate">{name}</span>
      </span>
    </button>
  );
}
