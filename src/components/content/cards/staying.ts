import { useIsHere } from "@/components/kit";
import { openChat } from "@/stores/chats";

/**
 * Asked when a card is pressed, and again before its late answer opens something: a user who has gone to another chat
 * must stay there. The old chat's window may still be mounted, with its cards.
 */
export function useStaying(): () => () => boolean {
  const isHere = useIsHere();
  return () => {
    const chatId = openChat.get()?.id;
    return () => isHere.current && openChat.get()?.id === chatId;
  };
}
