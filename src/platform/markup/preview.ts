import type { TextEntity } from "@/server/api/records";
import { hashText, scrambleWords } from "./transforms";

/**
 * A formatted text for one plain line, of the same length. Spoilers come last: shuffled letters under one would
 * still give the hidden word away.
 */
export function plainTextPreview(text: string, entities: readonly TextEntity[] | null | undefined): string {
  if (!entities?.length) return text;
  let preview = text;
  const rewrite = (type: string, change: (piece: string, covered: string) => string) => {
    for (const entity of entities) {
      if (entity.type !== type) continue;
      const start = Math.max(0, entity.offset);
      const end = Math.min(text.length, entity.offset + entity.length);
      if (end <= start) continue;
      const piece = change(preview.slice(start, end), text.slice(start, end));
      preview = preview.slice(0, start) + piece + preview.slice(end);
    }
  };
  rewrite("scramble", (_, covered) => scrambleWords(covered, hashText(text)));
  rewrite("spoiler", (piece) => piece.replace(/\S/g, "░"));
  return preview;
}
