import { SquarePen } from "lucide-react";
import { useState } from "react";
import { IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { lazySheet } from "@/platform/lazy";
import type { Readable } from "@/platform/store";
import type { Chat, ChatParticipant } from "@/server/api/records";
import type { ChatStarter } from "./starter";

export interface NewChatProps extends ChatStarter {
  userId: string;
  username?: string;
  /** Passed as a store: the button isn't drawn anew when the chats change. */
  chats: Readable<readonly Chat[]>;
  participantsOf: (chat: Chat) => readonly ChatParticipant[];
}

const NewChatDialog = lazySheet(() => import("./NewChatDialog"));

/** The button "Новый чат". Its dialog loads with the first tap and then keeps what was typed, open or not. */
export function NewChatButton({ className, ...props }: NewChatProps & { className?: string }) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <IconButton
        label={t("Новый чат")}
        aria-haspopup="dialog"
        onClick={() => setOpen(true)}
        className={className}
      >
        <SquarePen size={20} />
      </IconButton>
      <NewChatDialog {...props} open={isOpen} onClose={() => setOpen(false)} />
    </>
  );
}
