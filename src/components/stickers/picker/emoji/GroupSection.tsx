import { memo, useEffect, useState } from "react";
import type { NotoPickerGroup } from "@/components/content/emoji";
import { useT } from "@/platform/i18n";
import { EmojiGrid } from "./EmojiGrid";
import { EMOJI_GROUPS } from "./groups";
import { CELL_REM } from "./useColumns";

const ROWS_PER_BLOCK = 4;

interface GroupSectionProps {
  group: NotoPickerGroup;
  columns: number;
}

/** One group of standard emoji, a few rows at a time. */
export const GroupSection = memo(({ group: { group, items }, columns }: GroupSectionProps) => {
  const t = useT();
  const size = columns * ROWS_PER_BLOCK;
  const blocks = Array.from({ length: Math.ceil(items.length / size) }, (_, at) =>
    items.slice(at * size, (at + 1) * size),
  );
  return (
    <section data-section={group}>
      <GroupTitle>{t(EMOJI_GROUPS[group].label)}</GroupTitle>
      {blocks.map((rows) => (
        <Block key={rows[0]![0]} rows={rows} columns={columns} />
      ))}
    </section>
  );
});

/** Drawn that far before it comes into view. */
const MARGIN = "160px";

interface BlockProps {
  rows: NotoPickerGroup["items"];
  columns: number;
}

/** Some rows of a group. Far from the view it is an empty box of the same height, so that nothing moves. */
function Block({ rows, columns }: BlockProps) {
  const [box, setBox] = useState<HTMLElement | null>(null);
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    if (!box || isNear) return;
    const observer = new IntersectionObserver((entries) => setNear(entries.at(-1)!.isIntersecting), {
      root: box.closest("[data-emoji-area]"),
      rootMargin: MARGIN,
    });
    observer.observe(box);
    return () => observer.disconnect();
  }, [box, isNear]);
  return (
    <div ref={setBox} style={{ height: `${Math.ceil(rows.length / columns) * CELL_REM}rem` }}>
      {isNear && <EmojiGrid codes={rows.map(([code]) => code)} columns={columns} />}
    </div>
  );
}

export const GroupTitle = ({ children }: { children: string }) => (
  <h3 className="truncate px-1.5 pt-2 pb-1 text-small font-medium text-muted-foreground">{children}</h3>
);
