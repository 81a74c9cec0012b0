import { useState } from "react";
import { useIsHere } from "@/components/kit";
import { navigate } from "@/platform/links";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { findDirectChat } from "@/stores/chats";

/** A bot writes first, once it is started. */
async function findChat({ id, is_bot }: ProfileRecord): Promise<string> {
  if (!is_bot) return findDirectChat(id);
  const { chat_id } = await api.startBot(id);
  if (!chat_id) throw new Error();
  return chat_id;
}

/** Opens the chat with a person, and leaves their card for it; `replace` when the card is a page of its own. */
export function useWriting(
  profile: ProfileRecord | "failed" | null,
  onClose: () => void,
  { replace = false } = {},
) {
  const [isOpening, setOpening] = useState(false);
  const isHere = useIsHere();
  const write = async () => {
    if (isOpening || !profile || profile === "failed") return;
    setOpening(true);
    try {
      const chatId = await findChat(profile);
      if (!isHere.current) return;
      onClose();
      navigate("/chat", { replace, state: { chatId, title: profile.username } });
    } catch (error) {
      toastFailure(error, "Не удалось открыть чат");
    } finally {
      setOpening(false);
    }
  };
  return { isOpening, write: () => void write() };
}
