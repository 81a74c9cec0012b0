import { useState } from "react";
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

/** Opens the chat with a person, and leaves their card for it. */
export function useWriting(profile: ProfileRecord | "failed" | null, onClose: () => void) {
  const [isOpening, setOpening] = useState(false);
  const write = async () => {
    if (isOpening || !profile || profile === "failed") return;
    setOpening(true);
    try {
      const chatId = await findChat(profile);
      onClose();
      navigate("/chat", { state: { chatId, title: profile.username } });
    } catch (error) {
      toastFailure(error, "Не удалось открыть чат");
    } finally {
      setOpening(false);
    }
  };
  return { isOpening, write: () => void write() };
}
