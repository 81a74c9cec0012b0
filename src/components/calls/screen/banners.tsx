/*
 * Shows notices inside a call: that it is broadcast, that the user's screen is shown, or why the
 * own microphone is missing. Both banners read the shared call state through hooks and render
 * nothing while a call rings in or when there is nothing to tell. The microphone notice also leads
 * to the call's chat, by the same hook as the key in the header.
 */
import { MicOff } from "lucide-react";
import type { ReactNode } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { canOpenCallChat, foldCall, openCallChat, toggleScreen, useCalls } from "@/stores/calls";
import { useBroadcastNotice } from "./broadcast";
import { useCallMedia, useMicKey } from "./media";
import { usePhase } from "./phase";

/**
 * Shared by the status line and the button that stops the screen, so that both look alike though
 * only one can be pressed.
 */
const PILL =
  "flex max-w-full items-center gap-2 rounded-pill bg-ink/10 px-3.5 py-1.5 text-small leading-snug text-balance";

const Pill = ({ children }: { children: ReactNode }) => (
  <p role="status" className={PILL}>
    {children}
  </p>
);

/** Folds the call away and opens its chat; null when the user isn't in that chat. */
export function useCallChat(): (() => void) | null {
  const chat = useCalls((state) => state.chat);
  if (!chat || !canOpenCallChat(chat.id)) return null;
  // Folding belongs to it: the chat would otherwise open behind the full call.
  return () => {
    foldCall(true);
    openCallChat(chat.id, chat.name);
  };
}

/** Tells as long as the call is broadcast or a screen is shown: everybody in it has to know. */
export function SharingBanners({ className }: { className?: string }) {
  const t = useT();
  const media = useCallMedia();
  const { state } = usePhase();
  const broadcast = useBroadcastNotice();
  // The broadcast text is empty when nobody broadcasts, so the wrapper goes away unless one of the
  // two notices has something to say.
  if (state === "incoming" || !(broadcast || media?.screenOn)) return null;
  return (
    <div className={classes("flex flex-col items-center gap-2", className)}>
      {broadcast && (
        <Pill>
          <span aria-hidden className="size-2 shrink-0 animate-pulse rounded-pill bg-[#ff3b30]" />
          <span>{broadcast}</span>
        </Pill>
      )}
      {media?.screenOn && (
        <button type="button" onClick={() => void toggleScreen()} className={`press ${PILL}`}>
          <span>
            {t(media.screenAudioOn ? "Вы показываете экран со звуком" : "Вы показываете экран")} ·{" "}
            <span className="underline">{t("Остановить")}</span>
          </span>
        </button>
      )}
    </div>
  );
}

/** Nobody hears the user: why, and where to answer instead. */
export function MicBanner() {
  const t = useT();
  const { state } = usePhase();
  const { missing } = useMicKey();
  const openChat = useCallChat();
  // missing holds the reason as text and is null while there is a microphone. Before the call is
  // answered nobody expects to hear the user.
  if (!missing || state === "incoming") return null;
  return (
    <Pill>
      <MicOff size={16} aria-hidden className="shrink-0 text-[#ff3b30]" />
      <span>{missing}</span>
      {openChat && (
        <button type="button" onClick={openChat} className="touch-area shrink-0 font-semibold underline">
          {t("Чат")}
        </button>
      )}
    </Pill>
  );
}
