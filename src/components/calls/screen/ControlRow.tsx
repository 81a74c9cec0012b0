/*
 * Draws the row of round keys below a call and connects each to the call store. `ControlRow` reads
 * the phase, the media and the set of running actions, and from these decides which keys exist,
 * which look pressed, dim or disabled. Each one is a `CallKey`, the red handset by way of
 * `HandsetKey`, which the ringing screen uses as well. `KeyRow` counts the keys it was given and
 * hands their size down in the CSS variable `--key`.
 */
import {
  Mic,
  MicOff,
  MonitorUp,
  SwitchCamera,
  UserPlus,
  Video,
  VideoOff,
  Volume2,
  VolumeX,
} from "lucide-react";
import { Children, type ComponentType, type ReactNode } from "react";
import { classes, type IconName, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import {
  flipCamera,
  hangUp,
  PEER_WITHOUT_VIDEO,
  toggleCamera,
  toggleScreen,
  toggleSpeaker,
  useCalls,
} from "@/stores/calls";
import { LaidHandset, LiftedHandset } from "./handset";
import { useCallMedia, useMicKey } from "./media";
import { usePhase } from "./phase";

/**
 * `isDim` and `disabled` differ: a dim key still takes presses, so it can explain itself, while a
 * disabled one takes none.
 */
interface CallKeyProps {
  label: string;
  onClick: () => void;
  icon: ReactNode;
  /** Looks pressed. */
  isOn?: boolean;
  /** Can't do its work now, and says why when it is pressed. */
  isDim?: boolean;
  disabled?: boolean;
  tone?: "plain" | "red" | "green";
  /**
   * Replaces the label in the tooltip only; screen readers still get the label as the name.
   */
  hint?: string;
}

const TONES = {
  plain: "bg-ink/10 hover:bg-ink/15",
  red: "bg-[#ff3b30] text-white hover:bg-[#e0342a]",
  green: "bg-[#34c759] text-white hover:bg-[#2db14e]",
};

/**
 * `props` holds just `onClick` and `disabled` here. A pressed key takes the inverted colours
 * whatever its tone, and outside a parent that sets `--key` the size is 3.5rem.
 */
function CallKey({ label, icon, isOn, isDim, tone = "plain", hint, ...props }: CallKeyProps) {
  return (
    <button
      type="button"
      title={hint ?? label}
      {...props}
      aria-label={label}
      className={classes(
        "press grid size-(--key,3.5rem) shrink-0 place-items-center rounded-pill transition-colors disabled:opacity-50",
        isOn ? "bg-foreground text-background" : TONES[tone],
        isDim && "opacity-45",
      )}
    >
      {icon}
    </button>
  );
}

/** All buttons in one line, also on phones: they become smaller, or the red one would stand alone below. */
function KeyRow({ children }: { children: ReactNode }) {
  // `toArray` leaves out null and false, so keys that aren't shown now take no room in the sum.
  const count = Children.toArray(children).length;
  // the room at both sides grows with the text
  const key = `clamp(40px, calc((100vw - 8 * var(--spacing) - ${8 * (count - 1)}px) / ${count}), 56px)`;
  // With more than five keys the gap shrinks to 8px on narrow windows, the gap that the key size
  // reckons with. At a width of 360px and a spacing of 4px, seven keys get (360 - 32 - 48) / 7 =
  // 40px each, the smallest size allowed. From 612px on the gap is the full 12px.
  const gap = count > 5 ? "clamp(8px, 100vw - 600px, 12px)" : 12;
  return (
    <div className="flex flex-wrap items-center justify-center" style={{ gap, ["--key" as string]: key }}>
      {children}
    </div>
  );
}

/** The app's own drawing in the soft look, else a plain icon. */
const keyIcon = (isSoft: boolean, name: IconName, Plain: ComponentType<{ size: number }>): ReactNode =>
  isSoft ? <MaskIcon name={name} size={26} /> : <Plain size={24} />;

/** What a handset does, as on every telephone. */
const HANDSETS = {
  accept: { text: "Принять", tone: "green", icon: "callAccept", Plain: LiftedHandset },
  decline: { text: "Отклонить", tone: "red", icon: "callDecline", Plain: LaidHandset },
  end: { text: "Завершить", tone: "red", icon: "callEnd", Plain: LaidHandset },
} as const;

interface HandsetKeyProps extends Pick<CallKeyProps, "onClick" | "disabled"> {
  does: keyof typeof HANDSETS;
  isSoft: boolean;
  /** Shows its label below it, too. */
  isCaptioned?: boolean;
}

export function HandsetKey({ does, isSoft, isCaptioned, ...props }: HandsetKeyProps) {
  const t = useT();
  const { text, tone, icon, Plain } = HANDSETS[does];
  const key = <CallKey {...props} label={t(text)} tone={tone} icon={keyIcon(isSoft, icon, Plain)} />;
  // The bare button is then a direct child of the row and is laid out like its neighbours.
  if (!isCaptioned) return key;
  // The caption is hidden from screen readers because the button already carries the same text as
  // its label.
  return (
    <span className="grid w-24 justify-items-center gap-2 text-center text-small">
      {key}
      <span aria-hidden>{t(text)}</span>
    </span>
  );
}

const NO_SCREEN = "Собеседник не увидит экран: у него приложение на телефоне или старая версия";

/** What one can do in a call. `isSoft`: drawn with the app's own icons. */
export function ControlRow({ isSoft = false, onAdd }: { isSoft?: boolean; onAdd: () => void }) {
  const t = useT();
  const { isGroup, state } = usePhase();
  // `missing` is null or the reason why there is no microphone. With a reason the key is dim and
  // shows it as its tooltip; it doesn't look pressed, even when muted.
  const mic = useMicKey();
  const media = useCallMedia();
  const speaker = useCalls((calls) => calls.speaker);
  // Names of the actions under way: "camera" disables only the camera key, "screen" only the
  // screen key.
  const busy = useCalls((calls) => calls.busy);
  // in a group somebody can always see the camera, or will join later
  const isBlind = useCalls(({ pair }) =>
    Boolean(!isGroup && pair.media?.peerKnown && !pair.media.peerCanVideo && !pair.media.localOn),
  );
  // `screenUnavailable` keeps the key, dim, so that a press can say why. `screenOn` keeps it too:
  // a running share can be stopped even when a new one couldn't start.
  const canShow = media && (media.canScreen || media.screenUnavailable || media.screenOn);
  // Both dim keys lose their dimness once their own picture is on. With the camera on, `isBlind`
  // is false, so the press reaches `toggleCamera` and can turn it off instead of showing the
  // toast.
  return (
    <KeyRow>
      <CallKey
        label={mic.label}
        hint={mic.missing ?? undefined}
        icon={mic.isMuted ? keyIcon(isSoft, "callMicOff", MicOff) : keyIcon(isSoft, "callMic", Mic)}
        isOn={mic.isMuted && !mic.missing}
        isDim={mic.missing !== null}
        onClick={mic.press}
      />
      {media && (
        <CallKey
          label={t(media.localOn ? "Выключить камеру" : "Включить камеру")}
          icon={media.localOn ? keyIcon(isSoft, "callCam", Video) : keyIcon(isSoft, "callCamOff", VideoOff)}
          isOn={media.localOn}
          isDim={isBlind}
          disabled={busy.has("camera")}
          onClick={() => (isBlind ? void toast(t(PEER_WITHOUT_VIDEO)) : void toggleCamera())}
        />
      )}
      {media?.localOn && media.canFlip && (
        <CallKey
          label={t("Переключить камеру")}
          icon={<SwitchCamera size={24} />}
          onClick={() => void flipCamera()}
        />
      )}
      {canShow && (
        <CallKey
          label={t(media.screenOn ? "Перестать показывать экран" : "Показать экран")}
          icon={<MonitorUp size={24} />}
          isOn={media.screenOn}
          isDim={media.screenUnavailable && !media.screenOn}
          disabled={busy.has("screen")}
          onClick={() =>
            media.screenUnavailable && !media.screenOn ? void toast(t(NO_SCREEN)) : void toggleScreen()
          }
        />
      )}
      <CallKey
        label={t(speaker ? "Выключить громкую связь" : "Включить громкую связь")}
        icon={speaker ? keyIcon(isSoft, "callSpeaker", Volume2) : keyIcon(isSoft, "callSpeakerOff", VolumeX)}
        isOn={speaker}
        onClick={toggleSpeaker}
      />
      {state === "active" && (
        <CallKey label={t("Добавить участника")} icon={<UserPlus size={24} />} onClick={onAdd} />
      )}
      <HandsetKey does="end" isSoft={isSoft} onClick={hangUp} />
    </KeyRow>
  );
}
