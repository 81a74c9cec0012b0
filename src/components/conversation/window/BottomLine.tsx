/*
 * Decides what stands at the bottom of a chat: the composer, or a bar that says why one can't
 * write. `BottomLine` gathers the chat's kind, the peer, the block, a pending request and the
 * secret key, and leaves the choice to `lineFor`. The composer floats over the feed, whereas a bar
 * stands below it and therefore changes the room at the feed's end for as long as it is mounted.
 */
import { memo, type ReactNode, useState } from "react";
import { Composer } from "@/components/conversation/composer";
import { RequestLine, SecretLine } from "@/components/conversation/secret";
import type { WindowState } from "@/components/conversation/state";
import { Button } from "@/components/kit";
import { coverWindow, standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import type { ChatParticipant } from "@/server/api/records";
import { changeBlock, useBlockedUsers } from "@/stores/blocked";
import { peerOf } from "@/stores/chats";
import { secretAccessOf, useChat, useOwnId } from "@/stores/conversation";
import { type Line, lineFor } from "./lines";

/** A memo: this line is drawn anew whenever somebody goes online or offline. */
const CalmComposer = memo(Composer);

const AIR_PX = 12;

/** Takes back the room that the feed leaves for a floating composer: this line stands below the feed. */
function endFeedAbove(line: HTMLElement | null) {
  // Used as a ref whose returned function React calls on removal. It lives outside the component
  // to stay the same function: a new one at each drawing would undo and redo this every time.
  const room = line?.closest("section");
  if (!room) return;
  coverWindow(room, AIR_PX);
  const undo = standing.bar(line);
  return () => {
    undo?.();
    coverWindow(room, null);
  };
}

/** The composer, or why there is none. */
export function BottomLine({ state, isActive }: { state: WindowState; isActive: boolean }) {
  const t = useT();
  const kind = useStore(state.conversation.kind);
  const chat = useChat(state.chatId);
  const peer = peerOf(chat, useOwnId());
  const isBlocked = useBlockedUsers().has(peer?.id ?? "");
  // False also while the access is still unknown. `Room` reads the same store but counts that
  // state as having a key.
  const hasKey = useStore(secretAccessOf(state.chatId).state, (access) => Boolean(access?.key));
  const line = lineFor({ kind, peer, isBlocked, isRequested: Boolean(chat?.pending_for), hasKey });
  if (line === "composer") return <CalmComposer state={state} isActive={isActive} />;
  const parts: Record<Exclude<Line, "composer">, ReactNode> = {
    nothing: null,
    blocked: peer && <BlockedLine peer={peer} />,
    readonly: t("Это канал обновлений — только чтение"),
    request: <RequestLine state={state} />,
    secret: <SecretLine state={state} />,
  };
  // Without content there is no bar at all, and `endFeedAbove` doesn't run: so for "nothing", and
  // for "blocked" without a peer.
  return (
    parts[line] && (
      <div
        ref={endFeedAbove}
        className="relative z-10 max-h-[75vh] shrink-0 overflow-y-auto border-t border-border bg-background px-6 pt-4 pb-[calc(max(var(--mint-nav-space,0px),var(--sab))+1rem)] text-center text-row text-balance text-muted-foreground"
      >
        {parts[line]}
      </div>
    )
  );
}

function BlockedLine({ peer: { id, username: name } }: { peer: ChatParticipant }) {
  const t = useT();
  const [isBusy, setBusy] = useState(false);
  const unblock = async () => {
    setBusy(true);
    try {
      await changeBlock(id, false);
    } catch {
      toast.error(t("Не удалось разблокировать"));
      // Only a failure frees the button again; after a success it stays busy for as long as this
      // line is still shown.
      setBusy(false);
    }
  };
  return (
    <>
      <p>{t("Вы заблокировали {name} — писать ему нельзя.", { name })}</p>
      <Button variant="secondary" busy={isBusy} onClick={() => void unblock()} className="mt-3">
        {t("Разблокировать")}
      </Button>
    </>
  );
}
