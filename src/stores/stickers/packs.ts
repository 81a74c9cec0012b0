import { api } from "@/server/api";
import type { Sticker, StickerPack } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";

/** The user's own and saved packs of both kinds; the server wraps some of them. */
export async function getMyPacks(): Promise<StickerPack[]> {
  const entries = await api.getMyStickerPacks();
  return entries.map((entry) => ("pack" in entry ? entry.pack : entry));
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
