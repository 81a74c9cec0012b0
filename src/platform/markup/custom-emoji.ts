import type { TextEntity } from "@/server/api/records";

const CUSTOM_EMOJI_PATH = /^\/media\/emoji\/[0-9a-f-]{36}\.(?:png|webp|tgs|webm|mp4)$/;

/** Whether this is a picture of the service's own emoji packs: nothing else is loaded for somebody's text. */
export const isCustomEmojiUrl = (path: unknown): path is string =>
  typeof path === "string" && CUSTOM_EMOJI_PATH.test(path);

const customEmojiIn = (entities: readonly TextEntity[] | null | undefined): TextEntity[] =>
  (entities ?? []).filter(({ type, length }) => type === "custom_emoji" && length > 0);

/** Finds the custom emoji of a text in its translation. Of two equal characters the second stays the second. */
export function remapCustomEmojiEntities(
  before: string,
  entities: readonly TextEntity[] | null | undefined,
  after: string,
): TextEntity[] {
  return customEmojiIn(entities)
    .sort((a, b) => a.offset - b.offset)
    .flatMap((entity) => {
      const piece = before.slice(entity.offset, entity.offset + entity.length);
      if (!piece) return [];
      let offset = after.indexOf(piece);
      for (
        let earlier = before.indexOf(piece);
        earlier >= 0 && earlier < entity.offset && offset >= 0;
        earlier = before.indexOf(piece, earlier + piece.length)
      ) {
        offset = after.indexOf(piece, offset + 1);
      }
      return offset < 0 ? [] : [{ ...entity, offset, length: piece.length }];
    });
}

/** For each part of a text, in order, the custom emoji that covers exactly it. */
export function customEmojiAtParts(
  text: string,
  parts: readonly string[],
  entities: readonly TextEntity[] | null | undefined,
): Array<TextEntity | null> {
  const candidates = customEmojiIn(entities).filter(({ url }) => isCustomEmojiUrl(url));
  let from = 0;
  return parts.map((part) => {
    const at = text.indexOf(part, from);
    if (at < 0) return null;
    from = at + part.length;
    return candidates.find(({ offset, length }) => offset === at && length === part.length) ?? null;
  });
}
