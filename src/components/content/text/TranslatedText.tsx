import { remapCustomEmojiEntities } from "@/platform/markup";
import type { Message } from "@/server/api/records";
import { LinkifiedText } from "./LinkifiedText";
import { RichText } from "./RichText";

interface TranslatedTextProps {
  /** What was translated. */
  message: Pick<Message, "id" | "content" | "entities">;
  text: string;
}

/** A message in the reader's language. Of its formatting only custom emoji are found again, and what hides words. */
export function TranslatedText({ message: { id, content, entities }, text }: TranslatedTextProps) {
  const found = remapCustomEmojiEntities(content ?? "", entities, text);
  // nobody knows which of its words the author hid
  if (entities?.some(({ type }) => type === "spoiler" || type === "scramble")) {
    found.push({ type: "spoiler", offset: 0, length: text.length });
  }
  return found.length > 0 ? (
    <RichText text={text} entities={found} seed={id} />
  ) : (
    <LinkifiedText text={text} />
  );
}
