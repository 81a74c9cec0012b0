/*
 * Shows a call in its small form, as a widget in the side rail or as a bar floating over the page.
 * FoldedCall chooses: the widget needs a slot in the rail and no bot's app covering it. Both forms
 * share the keys, the status and the way back to the full call. Each also announces itself while
 * mounted: the widget claims the rail's place for calls, the bar publishes its element.
 */
import { Mic, MicOff } from "lucide-react";
import { useEffect, useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import { StreamVideo } from "@/components/calls/stage";
import { classes, IconButton } from "@/components/kit";
import { useMiniAppState } from "@/components/mini-apps/opening";
import { setRailCallSlot, useRailSlotElement } from "@/components/shell/nav";
import { publishBar } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { type CallPerson, foldCall, hangUp, useCalls } from "@/stores/calls";
import { LaidHandset } from "./handset";
import { useMicKey } from "./media";
import { CallStatus, usePhase } from "./phase";
import { CallFace } from "./SingleLayout";

interface FoldedProps {
  person: CallPerson | null;
  title: string;
}

/** A bot's app covers the client, its rail and headers too. */
function useCoveringApp(): boolean {
  const app = useMiniAppState();
  // A minimized app covers nothing and counts as none.
  return app !== null && !app.minimized;
}

const MicKey = () => {
  // isMuted is also true when there is no microphone, hence the second test of missing below: such
  // a key is dimmed, not inverted. It can still be pressed and then tells the reason.
  const { label, isMuted, missing, press } = useMicKey();
  return (
    <IconButton
      label={label}
      title={missing ?? label}
      onClick={press}
      className={classes(
        missing && "opacity-45",
        isMuted && !missing && "bg-foreground text-background hover:bg-foreground",
      )}
    >
      {isMuted ? <MicOff size={20} /> : <Mic size={20} />}
    </IconButton>
  );
};

const EndKey = () => {
  const t = useT();
  return (
    <IconButton
      label={t("Завершить")}
      onClick={hangUp}
      className="bg-[#ff3b30] text-white hover:bg-[#e0342a]"
    >
      <LaidHandset size={20} />
    </IconButton>
  );
};

const Dot = () => (
  <span
    aria-hidden
    className="absolute -right-0.5 -bottom-0.5 size-3 rounded-pill border-2 border-surface-1 bg-[#34c759]"
  />
);

/** In the side rail, in place of the player. */
function RailCallWidget({ person, title }: FoldedProps) {
  const t = useT();
  // Claimed on mounting and given back on unmounting, so the player gets its place again when the
  // call is unfolded, ends or moves to the bar.
  useEffect(() => {
    setRailCallSlot(true);
    return () => setRailCallSlot(false);
  }, []);
  return (
    <section aria-label={t("Звонок")} className="flex flex-col items-center gap-2 py-2">
      <button
        type="button"
        aria-label={t("Вернуться к звонку")}
        title={title}
        onClick={() => foldCall(false)}
        className="press relative rounded-pill"
      >
        <CallFace person={person} className="size-10" />
        <Dot />
      </button>
      <span className="text-tiny font-semibold text-success [writing-mode:vertical-rl]">
        <CallStatus isFolded />
      </span>
      <MicKey />
      <EndKey />
    </section>
  );
}

/** Below the header, where there is no rail. A running call is never without its keys. */
function CallBar({ person, title }: FoldedProps) {
  const t = useT();
  const { isGroup } = usePhase();
  const isOverApp = useCoveringApp();
  const bar = useRef<HTMLElement>(null);
  // A layout effect runs before the browser paints, so the bar is known by the time it is seen.
  // The section is rendered unconditionally, so the ref is set by then. What publishBar returns
  // serves as the effect's clean-up.
  useLayoutEffect(() => publishBar("call", bar.current!), []);
  // A shown screen goes before the camera, whose stream counts only while remoteVideo is on. This
  // reads the call of two alone, so the markup checks isGroup before it plays the film.
  const film = useCalls(({ pair }) => {
    const { media, remoteStream } = pair;
    return media?.remoteScreen ?? (media?.remoteVideo ? remoteStream : null);
  });
  // Over a bot's app the bar sits 4px below --sat. Elsewhere it hangs under the player, at
  // --player-top plus --player-h; with neither set that comes to 56px below --sat.
  return (
    <section
      ref={bar}
      aria-label={t("Звонок")}
      style={{
        top: isOverApp
          ? "calc(var(--sat) + 4px)"
          : "calc(var(--player-top, calc(var(--sat) + 56px)) + var(--player-h, 0px))",
      }}
      className="text-first bar-float fixed inset-x-2 z-call flex items-center gap-2 rounded-card bg-surface-1 p-2 shadow-lg wide:left-auto wide:w-95"
    >
      <button
        type="button"
        aria-label={t("Вернуться к звонку")}
        onClick={() => foldCall(false)}
        className="press focus-inside flex min-w-0 flex-1 items-center gap-2.5 rounded-[14px] text-left"
      >
        <span className="relative shrink-0">
          {film && !isGroup ? (
            <span className="block size-11 overflow-hidden rounded-[10px]">
              <StreamVideo stream={film} />
            </span>
          ) : (
            <CallFace person={person} className="size-10" />
          )}
          <Dot />
        </span>
        <span className="min-w-0">
          <span className="block truncate text-row font-semibold">{title}</span>
          <span className="block truncate text-small font-semibold text-success">
            <CallStatus isFolded />
          </span>
        </span>
      </button>
      <MicKey />
      <EndKey />
    </section>
  );
}

/** The small form in which one goes on reading and writing. */
export function FoldedCall(props: FoldedProps) {
  const slot = useRailSlotElement();
  const isOverApp = useCoveringApp();
  // The portal places the widget in the rail's element while it stays a child of this component.
  // When the slot goes away or an app opens, one form is unmounted and the other mounted, so the
  // effects of the old one are undone.
  return slot && !isOverApp ? createPortal(<RailCallWidget {...props} />, slot) : <CallBar {...props} />;
}
