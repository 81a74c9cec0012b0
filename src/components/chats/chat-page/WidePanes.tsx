import { memo, useDeferredValue, useLayoutEffect, useState } from "react";
import { classes } from "@/components/kit";
import { useStore } from "@/platform/store";
import { chatList, type OpenChat, openChat, savedChat } from "@/stores/chats";
import { Conversation } from "./Conversation";
import { StandingWindows } from "./StandingWindows";
import { recordOf } from "./titles";

/** The chat beside the list of a wide screen, and those that stand ready behind it. */
export function WidePanes() {
  const [standing] = useState(() => new StandingWindows());
  useLayoutEffect(() => standing.start(), [standing]);
  const openId = useStore(openChat, (open) => open?.id);
  return useStore(standing.windows).map(({ key, open }) => (
    <Pane key={key} open={open} isOpen={open.id === openId} />
  ));
}

const Pane = memo(function Pane({ open, isOpen }: { open: OpenChat; isOpen: boolean }) {
  const saved = useStore(savedChat);
  const chat = useStore(chatList, (list) => recordOf(open.id, list, saved));
  // what nobody has opened yet is drawn in steps that leave time for each frame
  const hasTime = useDeferredValue(true, isOpen);
  return (
    <div inert={!isOpen} className={classes("absolute inset-0", !isOpen && "invisible")}>
      {(isOpen || hasTime) && <Conversation open={open} chat={chat} isActive={isOpen} />}
    </div>
  );
});
