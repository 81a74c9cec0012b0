import { useEffect, useEffectEvent, useState } from "react";
import { useBusy } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { MuteState, SavedImagesReply } from "@/server/api/records";
import { changeBlock } from "@/stores/blocked";
import { chatList } from "@/stores/chats";

const PREVIEWED_IMAGES = 5;
const NOTHING_SAVED: SavedImagesReply = { count: 0, items: [] };

/** Asks once: null until the answer is there, `otherwise` when the question fails. */
function useAnswer<T>(ask: () => Promise<T>, otherwise: T): [T | null, (next: T) => void] {
  const [answer, setAnswer] = useState<T | null>(null);
  const start = useEffectEvent(() => ask().catch(() => otherwise));
  useEffect(() => {
    let isWanted = true;
    void start().then((given) => isWanted && setAnswer(given));
    return () => {
      isWanted = false;
    };
  }, []);
  return [answer, setAnswer];
}

/** null while it loads, "failed" when it can't be had. */
export const useProfile = (userId: string) =>
  useAnswer<Awaited<ReturnType<typeof api.getProfileById>> | "failed">(
    () => api.getProfileById(userId),
    "failed",
  )[0];

export const useSavedPreview = (userId: string) =>
  useAnswer(() => api.listSavedImages(userId, PREVIEWED_IMAGES), NOTHING_SAVED)[0];

export interface Blocking {
  /** null until it is known. */
  isBlocked: boolean | null;
  toggle: () => void;
}

export function useBlocking(userId: string): Blocking {
  const [isBlocked, setBlocked] = useAnswer(
    () => api.listBlocks().then((people) => people.some(({ id }) => id === userId)),
    false,
  );
  const [_isBusy, run] = useBusy();
  const change = async (next: boolean) => {
    await changeBlock(userId, next);
    setBlocked(next);
    toast.success(
      translate(
        next ? "Заблокирован: его сообщения и посты скрыты, модераторы получили сигнал" : "Разблокирован",
      ),
    );
  };
  return {
    isBlocked,
    toggle: () => {
      if (isBlocked !== null) void run(() => change(!isBlocked));
    },
  };
}

/** The mute state of the chat with this person, read from the chat list: muting changes it there at once. */
export const useMuteState = (chatId: string | undefined): Partial<MuteState> =>
  useStore(chatList, (list) => list?.find(({ id }) => id === chatId)) ?? {};
