import { translate } from "@/platform/i18n";
import { runBusy } from "@/platform/log";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { type EmojiPack, invalidateCustomEmojiIndex, loadEmojiPacks } from "@/stores/stickers";

/** Shows the packs as they are now, also to the suggestions above the field. */
export function fetchEmojiPacks(): Promise<void> {
  invalidateCustomEmojiIndex();
  return loadEmojiPacks();
}

/** The same after a change; when it fails, what is known stays. */
export const reloadEmojiPacks = (): Promise<void> => fetchEmojiPacks().catch(() => {});

interface EmojiUpload {
  packId: string;
  done: number;
  total: number;
}

/** Pictures on their way into a pack, one pack at a time; they go on when the panel closes. */
export const emojiUpload = createStore<EmojiUpload | null>(null);

export async function addEmoji({ id: packId, items }: EmojiPack, files: readonly File[]): Promise<void> {
  if (files.length === 0 || emojiUpload.get()) return;
  const total = files.length;
  let order = items.length;
  emojiUpload.set({ packId, done: 0, total });
  await runBusy("upload", async () => {
    for (const [at, file] of files.entries()) {
      try {
        const { file_url, file_name } = await api.uploadSticker(file, "emoji");
        await api.createSticker(packId, file_url, file_name, order);
        order += 1;
      } catch (error) {
        const reason = (error instanceof Error && error.message) || translate("Не получилось");
        toast.error(`${file.name}: ${reason}`);
      }
      emojiUpload.set({ packId, done: at + 1, total });
    }
  });
  emojiUpload.set(null);
  await reloadEmojiPacks();
}
