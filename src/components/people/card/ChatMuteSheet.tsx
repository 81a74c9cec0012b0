/*
 * Draws the choice of how long a chat stays silent, with its present state above the list. It
 * neither saves the choice nor closes itself after one: onPick only hands over the span, and the
 * caller does both.
 */
import { Bell, BellOff, type LucideIcon } from "lucide-react";
import { Sheet } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { MuteSpan, MuteState } from "@/server/api/records";
import { isChatMuted, MUTE_SPANS, muteStatusLabel } from "@/stores/chats";

interface ChatMuteSheetProps {
  /** Of the person, or of the chat. */
  name: string;
  state: Partial<MuteState>;
  onPick: (span: MuteSpan) => void;
  onClose: () => void;
}

export default function ChatMuteSheet({ name, state, onPick, onClose }: ChatMuteSheetProps) {
  const t = useT();
  const isMuted = isChatMuted(state);
  // A muted chat gets "off" as the first choice and keeps all the spans, so its mute can be
  // changed without lifting it first. An unmuted chat gets the spans alone. The labels are keys,
  // translated by t() when drawn.
  const choices: Array<{ span: MuteSpan; label: string; icon: LucideIcon }> = [
    ...(isMuted ? [{ span: "off" as const, label: "Включить уведомления", icon: Bell }] : []),
    ...MUTE_SPANS.map((entry) => ({ ...entry, icon: BellOff })),
  ];
  return (
    <Sheet title={t("Уведомления: {name}", { name })} icon={isMuted ? BellOff : Bell} onClose={onClose}>
      <p className="-mt-4 text-row text-muted-foreground">{muteStatusLabel(state)}</p>
      <ul className="focus-inside -mx-2">
        {choices.map(({ span, label, icon: Icon }) => (
          <li key={span}>
            <button
              type="button"
              onClick={() => onPick(span)}
              className="press flex min-h-12 w-full items-center gap-3 rounded-[14px] px-3 py-2 text-left text-row hover:bg-surface-3"
            >
              <Icon size={20} aria-hidden className="shrink-0 text-muted-foreground" />
              {t(label)}
            </button>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
