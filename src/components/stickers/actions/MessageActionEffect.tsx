import { lazyPart } from "@/platform/lazy";
import type { Message } from "@/server/api/records";
import { useOwnId } from "@/stores/conversation";
import type { ActionEffectProps } from "./effect/ActionEffect";
import { actionSentence } from "./sentence";

export const ActionEffect = lazyPart<ActionEffectProps>(() => import("./effect/ActionEffect"));

interface MessageActionEffectProps {
  message: Message;
  onDone: () => void;
}

/** Plays what somebody did over this user's screen. Another message is another element: give it a key. */
export function MessageActionEffect({ message, onDone }: MessageActionEffectProps) {
  const ownId = useOwnId();
  const { fx, emoji = "" } = message.action ?? {};
  return <ActionEffect play={{ fx, emoji, phrase: actionSentence(message, ownId) }} onDone={onDone} />;
}
