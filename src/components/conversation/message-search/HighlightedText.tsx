import { memo } from "react";
import { markQuery } from "./marking";

/** A text with every occurrence of the query marked, in the letters as written. */
export const HighlightedText = memo(function HighlightedText({ text, q }: { text: string; q: string }) {
  return markQuery(text, q).map((part, at) =>
    part.isMarked ? (
      <mark key={at} className="bg-accent text-accent-foreground">
        {part.text}
      </mark>
    ) : (
      part.text
    ),
  );
});
