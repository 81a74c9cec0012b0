import { type RefObject, useEffect, useState } from "react";
import { lazyPart } from "@/platform/lazy";
import { petsEnabled, usePetOf, usePetsHidden, usePetsInChat } from "@/stores/pets";
import { useOwnProfile } from "@/stores/profile";
import type { ChatPetsProps } from "./ChatPets";

const ChatPets = lazyPart<ChatPetsProps>(() => import("./ChatPets"));

interface ChatPetsLayerProps {
  chatId: string;
  group: boolean;
  /** The messages' list, and what scrolls it. */
  feedRef: RefObject<HTMLElement | null>;
  scrollRef: RefObject<HTMLElement | null>;
  /** The window is in front, and nothing is being selected in it. */
  active: boolean;
}

/** Shows the pets of a chat, where there are some. */
export function ChatPetsLayer({ chatId, group, feedRef, scrollRef, active }: ChatPetsLayerProps) {
  const pets = usePetsInChat(chatId);
  const isHidden = usePetsHidden();
  // loads the own pet, which the chat's menu offers to call here
  usePetOf(useOwnProfile()?.id ?? "");
  const [page, setPage] = useState<Pick<ChatPetsProps, "scroller" | "list"> | null>(null);
  useEffect(() => {
    const [scroller, list] = [scrollRef.current, feedRef.current];
    setPage(scroller && list && { scroller, list });
  }, [scrollRef, feedRef]);
  if (!active || isHidden || !petsEnabled() || !page || pets.length === 0) return null;
  return <ChatPets pets={pets} isGroup={group} {...page} />;
}
