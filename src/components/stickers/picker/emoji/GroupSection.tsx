import { memo, useEffect, useState } from "react";
import type { NotoPickerGroup } from "@/components/content/emoji";
import { useT } from "@/platform/i18n";
import { CELL_PX, EmojiGrid } from "./EmojiGrid";
import { EMOJI_GROUPS } from "./groups";

/** Drawn that far before it comes into view. */
const MARGIN = "800px";

interface GroupSectionProps {
  group: NotoPickerGroup;
  columns: number;
}

/**
 * One group of standard emoji. Its hundreds of buttons come when one scrolls near; until then it has their height, so
 * that nothing moves.
 */
export const GroupSection = memo(({ group: { group, items }, columns }: GroupSectionProps) => {
  const t = useT();
  const [box, setBox] = useState<HTMLElement | null>(null);
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    if (!box || isNear) return;
    const observer = new IntersectionObserver((entries) => setNear(entries.at(-1)!.isIntersecting), {
      root: box.parentElement,
      rootMargin: MARGIN,
    });
    observer.observe(box);
    return () => observer.disconnect();
  }, [box, isNear]);
  return (
    <section ref={setBox} data-section={group}>
      <GroupTitle>{t(EMOJI_GROUPS[group].label)}</GroupTitle>
      <div style={{ height: Math.ceil(items.length / columns) * CELL_PX }}>
        {isNear && <EmojiGrid codes={items.map(([code]) => code)} columns={columns} />}
      </div>
    </section>
  );
});

export const GroupTitle = ({ children }: { children: string }) => (
  <h3 className="truncate px-1.5 pt-2 pb-1 text-small font-medium text-muted-foreground">{children}</h3>
);
