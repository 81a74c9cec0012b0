import type { CSSProperties, ReactNode, Ref } from "react";
import { createPortal } from "react-dom";

interface EffectLayerProps {
  children: ReactNode;
  ref?: Ref<HTMLDivElement>;
  style?: CSSProperties;
}

/** Over the whole screen and everything on it; whatever one presses lies below, and nobody reads it out. */
export const EffectLayer = ({ children, ref, style }: EffectLayerProps) =>
  createPortal(
    <div
      ref={ref}
      aria-hidden
      inert
      data-effect
      className="pointer-events-none fixed inset-0 z-effect overflow-clip select-none"
      style={style}
    >
      {children}
    </div>,
    document.body,
  );
