import { lazyPart } from "@/platform/lazy";
import type { Message } from "@/server/api/records";
import { useOwnId } from "@/stores/conversation";
import type { ActionEffectProps } from "./effect/ActionEffect";
import { renderActionSentence } from "./sentence";

export const ActionEffect = lazyPart<ActionEffectProps>(() => import("./effect/ActionEffect"));

interface MessageActionEffectProps {
  message: Message;
  onDone: () => void;
}

/** Plays a message's action over the screen. Give it a key for each message: mounted already, it doesn't play again. */
export function MessageActionEffect({ message, onDone }: MessageActionEffectProps) {
  const ownId = useOwnId();
  const { fx, emoji = "" } = message.action ?? {};
  return <ActionEffect play={{ fx, emoji, phrase: renderActionSentence(message, ownId) }} onDone={onDone} />;
}
