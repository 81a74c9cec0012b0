import { lazy, Suspense } from "react";

export interface ChatSearchScreenProps {
  chatId: string;
  onPick: (messageId: string) => void;
  onClose: () => void;
}

const Screen = lazy(() => import("./ChatSearchScreen"));

/** Lies over the chat window that mounts it; the window stays as it is while the screen loads. */
export const ChatSearchScreen = (props: ChatSearchScreenProps) => (
  <Suspense>
    <Screen {...props} />
  </Suspense>
);
