/*
 * Gathers what a chat header needs from the window's state, once for both looks, and passes it on
 * as the same props.
 */
import type { WindowState } from "@/components/conversation/state";
import { ClassicHeader } from "./ClassicHeader";
import { doorsOf, type HeaderDoors } from "./doors";
import { type HeaderFacts, useHeaderFacts } from "./facts";
import { SoftHeader } from "./SoftHeader";

export interface HeaderProps {
  chatId: string;
  title: string;
  facts: HeaderFacts;
  doors: HeaderDoors;
  /** A request to begin this chat has no answer yet. */
  isRequested: boolean;
  onBack?: () => void;
}

interface Props {
  state: WindowState;
  title: string;
  isSoft: boolean;
  onBack?: () => void;
}

export function Header({ state, title, isSoft, onBack }: Props) {
  const { chatId } = state;
  const facts = useHeaderFacts(chatId);
  // Two different components: switching between them mounts the header anew, so state held inside
  // either look is lost.
  const Look = isSoft ? SoftHeader : ClassicHeader;
  // The doors are made on each render, from the peer known at that moment.
  return (
    <Look
      chatId={chatId}
      title={title}
      facts={facts}
      doors={doorsOf(state, facts.peer)}
      isRequested={Boolean(facts.chat?.pending_for)}
      onBack={onBack}
    />
  );
}
