import type { ComponentType } from "react";
import type { Message } from "@/server/api/records";

/** Plays once over the whole screen, and says when it is over. */
type Player = ComponentType<{ message: Message; onDone: () => void }>;

/** What plays the effects. While one is missing its messages aren't marked as seen: they will play once it is there. */
export const PLAYERS: {
  /** Of a message that was sent with an effect. */
  message: Player | null;
  /** Of an action that somebody did. */
  action: Player | null;
} = { message: null, action: null };
