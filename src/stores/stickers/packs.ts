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

interface PackContent {
  pack: StickerPack;
  stickers: Sticker[];
  /** Why the stickers couldn't be had. */
  failure?: unknown;
}

/** What packs hold; one that fails takes nothing from the others. */
export const getPackContents = (packs: readonly StickerPack[]): Promise<PackContent[]> =>
  Promise.all(
    packs.map(async (pack) => {
      try {
        return { pack, stickers: await api.getStickers(pack.id) };
      } catch (failure) {
        return { pack, stickers: [], failure };
      }
    }),
  );
