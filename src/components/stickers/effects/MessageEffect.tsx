import { useEffect, useEffectEvent, useState } from "react";
import { lazyPart } from "@/platform/lazy";
import type { Message } from "@/server/api/records";
import { effectOfMessage } from "./payload";
import type { MessageEffectOverlayProps } from "./playing/MessageEffectOverlay";

const Overlay = lazyPart<MessageEffectOverlayProps>(() => import("./playing/MessageEffectOverlay"));

interface MessageEffectProps {
  message: Message;
  /** Once: it is over, or there was nothing to play. */
  onDone: () => void;
}

/** Plays a message's effect. Give it a key for each play: mounted already, it doesn't play again. */
export function MessageEffect({ message, onDone }: MessageEffectProps) {
  const [play] = useState(() => effectOfMessage(message));
  const end = useEffectEvent(onDone);
  useEffect(() => {
    if (!play) end();
  }, [play]);
  return play && <Overlay play={play} onDone={onDone} />;
}
