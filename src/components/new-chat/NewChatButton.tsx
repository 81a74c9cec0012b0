import { SquarePen } from "lucide-react";
import { type ComponentType, useState } from "react";
import { IconButton } from "@/components/kit";
import type { Chat, ChatParticipant } from "@/lib/api/records";
import { translate, useT } from "@/lib/i18n";
import { toast } from "@/lib/toast";
import type { NewChatDialogProps } from "./NewChatDialog";
import type { ChatStarter } from "./starter";

export interface NewChatProps extends ChatStarter {
  userId: string;
  username?: string;
  chats: readonly Chat[];
  participantsOf: (chat: Chat) => readonly ChatParticipant[];
}

/** The button "Новый чат". Its dialog loads with the first tap and then keeps what was typed, open or not. */
export function NewChatButton({ className, ...props }: NewChatProps & { className?: string }) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const [Dialog, setDialog] = useState<ComponentType<NewChatDialogProps> | null>(null);

  const open = async () => {
    setOpen(true);
    if (Dialog) return;
    try {
      const { NewChatDialog } = await import("./NewChatDialog");
      setDialog(() => NewChatDialog);
    } catch {
      // no network: the next tap tries again, where a lazy component would fail for good
      setOpen(false);
      toast.error(translate("Не получилось"));
    }
  };

  return (
    <>
      <IconButton label={t("Новый чат")} aria-haspopup="dialog" onClick={open} className={className}>
        <SquarePen size={20} />
      </IconButton>
      {Dialog && <Dialog {...props} isOpen={isOpen} onOpenChange={setOpen} />}
    </>
  );
}
