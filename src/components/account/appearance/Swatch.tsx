/*
 * Draws a tiny chat, a header strip above an own and an incoming message, with inline styles taken
 * straight from the theme's colours and shape.
 */
import type { Theme } from "@/server/api/records";

/** A theme at the size of a thumbnail, in its own colours whatever the client wears. */
export function Swatch({ theme: { colors, shape } }: { theme: Theme }) {
  const isOutlined = shape.style === "outlined";
  const line = isOutlined ? colors.ink : colors.border;
  // An outline takes no room in the layout, so the bars keep the same size in outlined themes as
  // in others.
  const bar = isOutlined ? { outline: `1px solid ${colors.ink}` } : {};
  // The glass header appends 55 and 99 to its colours as opacity, about 33% and 60%, so `primary`
  // and `surface1` have to be six-digit hex there.
  return (
    <span
      aria-hidden
      className="flex h-10 w-12 shrink-0 flex-col overflow-hidden rounded-[10px]"
      style={{
        background: colors.background,
        border: `${isOutlined ? 2 : 1}px solid ${line}`,
        boxShadow: isOutlined && shape.shadowOffset > 0 ? `2px 2px 0 0 ${colors.ink}` : undefined,
      }}
    >
      <span
        className="h-3 shrink-0"
        style={{
          background:
            shape.style === "glass"
              ? `radial-gradient(circle at 20% 0%, ${colors.primary}55, transparent 70%), ${colors.surface1}99`
              : colors.surface1,
          borderBottom: `1px solid ${line}`,
        }}
      />
      <span className="flex flex-1 flex-col justify-center gap-1 px-1.5">
        <span className="h-1.5 w-3/5 self-end rounded-pill" style={{ background: colors.primary, ...bar }} />
        <span className="h-1.5 w-3/5 rounded-pill" style={{ background: colors.bubbleIn, ...bar }} />
      </span>
    </span>
  );
}
