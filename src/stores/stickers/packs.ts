import { readStored, writeStored } from "@/platform/storage";
import { api } from "@/server/api";
import type { Sticker, StickerPack } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";

const HAS_EMOJI_KEY = "velk:emoji-packs";

/** Whether the user had packs of custom emoji by the server's last answer, also in an earlier run. */
export const hadEmojiPacks = (): boolean => readStored(HAS_EMOJI_KEY) === "1";

/** The user's own and saved packs of both kinds; the server wraps some of them. */
export async function getMyPacks(): Promise<StickerPack[]> {
  const entries = await api.getMyStickerPacks();
  const packs = entries.map((entry) => ("pack" in entry ? entry.pack : entry));
  writeStored(HAS_EMOJI_KEY, packs.some(({ kind }) => kind === "emoji") ? "1" : null, "account");
  return packs;
}

/** Whether the signed-in user made this pack. */
export function isOwnPack({ author }: Pick<StickerPack, "author">): boolean {
  const userId = ownProfile.get()?.id;
  return userId !== undefined && userId === (typeof author === "object" ? author?.id : author);
}

/** What a pack holds; `isWhole` is false when it couldn't be had. */
export async function getPackContents(
  packs: readonly StickerPack[],
): Promise<Array<{ pack: StickerPack; stickers: Sticker[]; isWhole: boolean }>> {
  return Promise.all(
    packs.map(async (pack) => {
      try {
        return { pack, stickers: await api.getStickers(pack.id), isWhole: true };
      } catch {
        return { pack, stickers: [], isWhole: false };
      }
    }),
  );
}
