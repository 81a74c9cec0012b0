import type { ReactNode } from "react";
import { Composer } from "@/components/conversation/composer";
import { RequestLine, SecretLine } from "@/components/conversation/secret";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { peerOf } from "@/stores/chats";
import { useChat, useOwnId } from "@/stores/conversation";
import { type Line, lineFor } from "./lines";
import type { WindowState } from "./state";

/** The composer, or why there is none. */
export function BottomLine({ state, isActive }: { state: WindowState; isActive: boolean }) {
  const t = useT();
  const ownId = useOwnId();
  const kind = useStore(state.conversation.kind);
  const chat = useChat(state.chatId);
  const line = lineFor({
    kind,
    peer: peerOf(chat, ownId),
    isBlocked: false,
    isRequested: Boolean(chat?.pending_for),
    hasKey: false,
  });
  if (line === "composer") return <Composer state={state} isActive={isActive} />;
  const parts: Record<Exclude<Line, "composer">, ReactNode> = {
    nothing: null,
    blocked: null,
    readonly: t("Это канал обновлений — только чтение"),
    request: <RequestLine state={state} />,
    secret: <SecretLine state={state} />,
  };
  return (
    parts[line] && (
      <div className="shrink-0 border-t border-border bg-background px-6 pt-4 pb-[calc(var(--sab)+1rem)] text-center text-row text-muted-foreground">
        {parts[line]}
      </div>
    )
  );
}
