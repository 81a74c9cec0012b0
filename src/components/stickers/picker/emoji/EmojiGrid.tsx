import { memo } from "react";
import { emojiFromCode } from "./groups";
import { NotoEmojiImage } from "./NotoEmojiImage";

interface EmojiGridProps {
  codes: readonly string[];
  columns: number;
}

/** Standard emoji as buttons; the area around them hears which one is pressed by its `data-code`. */
export const EmojiGrid = memo(({ codes, columns }: EmojiGridProps) => (
  <div className="grid" style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
    {codes.map((code) => {
      const emoji = emojiFromCode(code);
      return (
        <button
          key={code}
          type="button"
          data-code={code}
          title={emoji}
          className="press grid h-10 place-items-center rounded-[10px] hover:bg-ink/8"
        >
          <NotoEmojiImage code={code} alt={emoji} className="size-7" />
        </button>
      );
    })}
  </div>
));
