import { useMemo, useState } from "react";
import type { Pet } from "@/server/api/records";
import { ChatPet } from "./ChatPet";

const MAX_CHAT_PETS = 4;

export interface ChatPetsProps {
  pets: readonly Pet[];
  isGroup: boolean;
  scroller: HTMLElement;
  list: HTMLElement;
}

/** The pets over a feed. They add nothing to its height and take no taps but those on themselves. */
export default function ChatPets({ pets, isGroup, scroller, list }: ChatPetsProps) {
  const [layer, setLayer] = useState<HTMLElement | null>(null);
  const feed = useMemo(() => layer && { scroller, list, layer }, [scroller, list, layer]);
  return (
    <div ref={setLayer} data-pets className="pointer-events-none absolute inset-0 overflow-clip">
      {feed &&
        pets.slice(0, MAX_CHAT_PETS).map((pet) => <ChatPet key={pet.id} {...{ pet, isGroup, feed }} />)}
    </div>
  );
}
