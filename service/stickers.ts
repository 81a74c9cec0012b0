import type { PackKind, Sticker, StickerPack } from "@/server/api/records";
import { refuse, type Service } from "./context";
import { keyOf } from "./files";
import { accountsOf } from "./profiles";
import type { Collection } from "./store";

const PREVIEW_COUNT = 4;
const RECENT_COUNT = 30;

export interface KeptPack {
  id: string;
  name: string;
  kind: PackKind;
  author: string | null;
  is_public?: boolean;
  open_add?: boolean;
  is_adult?: boolean;
  is_graffiti?: boolean;
  cover?: string | null;
}

export type KeptSticker = Sticker & Required<Pick<Sticker, "pack" | "order">>;

/** What one person keeps of others' packs. */
interface Shelf {
  id: string;
  saved: string[];
  /** Ids of stickers sent, newest first. */
  recent: string[];
}

export const packsOf = (service: Service): Collection<KeptPack> =>
  service.store.collection<KeptPack>("sticker-packs");
export const stickersOf = (service: Service): Collection<KeptSticker> =>
  service.store.collection<KeptSticker>("stickers");
export const shelves = (service: Service): Collection<Shelf> =>
  service.store.collection<Shelf>("sticker-shelves");
export const shelfOf = (service: Service, userId: string): Shelf =>
  shelves(service).get(userId) ?? { id: userId, saved: [], recent: [] };

export const allowsAdult = (service: Service, userId: string): boolean =>
  accountsOf(service).get(userId)?.profile.allow_adult === true;

const maySeePack = (pack: KeptPack, userId: string): boolean =>
  pack.is_public === true || pack.author === userId;
export const isLocked = (service: Service, pack: KeptPack, userId: string): boolean =>
  pack.is_adult === true && !allowsAdult(service, userId);

/** A pack that this person may look at; a locked one too, though not into it. */
export function findPack(service: Service, userId: string, id: string): KeptPack {
  const pack = packsOf(service).get(id);
  return pack && maySeePack(pack, userId) ? pack : refuse(404, "Пак не найден");
}

/** Own and saved ones. */
export function packsHeldBy(service: Service, userId: string): KeptPack[] {
  const { saved } = shelfOf(service, userId);
  return packsOf(service).filter(
    (pack) => pack.author === userId || (saved.includes(pack.id) && maySeePack(pack, userId)),
  );
}

/** In pack order: orders repeat after a deletion, then the older one comes first. Drawings stand newest first. */
export function stickersIn(service: Service, pack: KeptPack): KeptSticker[] {
  const stickers = stickersOf(service)
    .filter((sticker) => sticker.pack === pack.id)
    .sort((a, b) => a.order - b.order);
  return pack.is_graffiti ? stickers.reverse() : stickers;
}

export function packFor(service: Service, pack: KeptPack, userId: string): StickerPack {
  const stickers = stickersIn(service, pack);
  const locked = isLocked(service, pack, userId);
  const author = pack.author && accountsOf(service).get(pack.author);
  // a picture of one colour would vanish on a ground like it
  const isStill = ({ file_url, repaint }: Sticker) => !repaint && /\.(png|jpe?g|webp|svg)$/i.test(file_url);
  return {
    id: pack.id,
    name: pack.name,
    kind: pack.kind,
    author: author ? { id: author.id, username: author.profile.username } : null,
    is_public: pack.is_public === true,
    open_add: pack.open_add === true,
    is_saved: pack.author === userId || shelfOf(service, userId).saved.includes(pack.id),
    is_adult: pack.is_adult === true,
    adult_locked: locked,
    stickers_count: stickers.length,
    cover: locked ? null : (pack.cover ?? stickers.find(isStill)?.file_url ?? null),
    preview: locked ? [] : stickers.slice(0, PREVIEW_COUNT).map(({ file_url }) => file_url),
    is_graffiti: pack.is_graffiti === true,
  };
}

/** The sticker, if this person may send it. */
export function offeredSticker(service: Service, userId: string, id: string): KeptSticker | undefined {
  const sticker = stickersOf(service).get(id);
  const pack = sticker && packsOf(service).get(sticker.pack);
  return pack && maySeePack(pack, userId) && !isLocked(service, pack, userId) ? sticker : undefined;
}

export function noteStickerSent(service: Service, userId: string, id: string): void {
  const shelf = shelfOf(service, userId);
  const recent = [id, ...shelf.recent.filter((known) => known !== id)].slice(0, RECENT_COUNT);
  shelves(service).put({ ...shelf, recent });
}

/** Removes the pack from everybody. The files stay: messages and reactions sent with them show them. */
export function removePack(service: Service, id: string): void {
  stickersOf(service).removeWhere(({ pack }) => pack === id);
  packsOf(service).remove(id);
  for (const shelf of shelves(service).filter(({ saved }) => saved.includes(id))) {
    shelves(service).put({ ...shelf, saved: shelf.saved.filter((known) => known !== id) });
  }
}

/** Where a sticker's file lies. Texts show custom emoji from this folder and no other. */
export const fileAddress = (kind: PackKind, fileId: string): string =>
  kind === "emoji" ? `/media/emoji/${fileId}` : `/media/${fileId}`;

/** The address for this pack of an own uploaded file that a request names. */
export function ownFile(service: Service, userId: string, { kind }: KeptPack, address: string): string {
  const key = address.startsWith("/media/") ? keyOf(address) : null;
  const file = key ? service.files.get(key) : undefined;
  return file?.owner === userId ? fileAddress(kind, file.id) : refuse(400, "Сначала загрузите файл стикера");
}
