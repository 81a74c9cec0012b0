import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { type CallsState, micMissingText, toggleMute, useCalls } from "@/stores/calls";
import { usePhase } from "./phase";

/** What the call that is shown gives and gets. */
export function useCallMedia(): CallsState["pair"]["media"] | CallsState["group"]["media"] {
  const { isGroup } = usePhase();
  return useCalls(({ pair, group }) => (isGroup ? group : pair).media);
}

/** The button for the own microphone. Without a microphone it says why there is none. */
export function useMicKey() {
  const t = useT();
  const media = useCallMedia();
  const muted = useCalls((calls) => calls.muted);
  const missing = media?.micMissing ? micMissingText(media.micMissingReason, t) : null;
  const isMuted = muted || missing !== null;
  return {
    label: t(missing ? "Микрофон недоступен" : isMuted ? "Включить микрофон" : "Выключить микрофон"),
    isMuted,
    /** Why nobody hears the user; null while there is a microphone. */
    missing,
    press: () => (missing ? void toast(missing) : toggleMute()),
  };
}
