import { remapCustomEmojiEntities } from "@/platform/markup";
import type { Message } from "@/server/api/records";
import { LinkifiedText } from "./LinkifiedText";
import { RichText } from "./RichText";

interface TranslatedTextProps {
  /** What was translated. */
  message: Pick<Message, "id" | "content" | "entities">;
  text: string;
}

/** A message in the reader's language. A translation loses its formatting, except custom emoji and spoilers. */
export function TranslatedText({ message: { id, content, entities }, text }: TranslatedTextProps) {
  const found = remapCustomEmojiEntities(content ?? "", entities, text);
  // where the hidden words stand in the translation is unknown: it is hidden as a whole
  if (entities?.some(({ type }) => type === "spoiler" || type === "scramble")) {
    found.push({ type: "spoiler", offset: 0, length: text.length });
  }
  return found.length > 0 ? (
    <RichText text={text} entities={found} seed={id} />
  ) : (
    <LinkifiedText text={text} />
  );
}
