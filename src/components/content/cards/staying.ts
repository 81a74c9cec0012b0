import { useIsHere } from "@/components/kit";
import { openChat } from "@/stores/chats";

/**
 * Asked when a card is pressed, and once more before its late answer leads somewhere: whoever looks at another chat by
 * now stays there. The window that one has left may still stand, with its cards in it.
 */
export function useStaying(): () => () => boolean {
  const isHere = useIsHere();
  return () => {
    const chatId = openChat.get()?.id;
    return () => isHere.current && openChat.get()?.id === chatId;
  };
}
