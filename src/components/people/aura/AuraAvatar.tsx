import "./aura.css";
import { type CSSProperties, type ReactNode, useRef } from "react";
import { classes } from "@/components/kit";
import { auraColor } from "@/stores/profile";
import { AuraTip } from "./AuraTip";
import { useBurning } from "./burning";

/** Anybody with an aura: a member of a chat, a person found, the own profile. */
export interface AuraOwner {
  aura_color?: string | null;
  aura_text?: string | null;
}

interface AuraAvatarProps {
  /** The person is online: the aura burns. */
  active: boolean;
  owner?: AuraOwner | null;
  /** Pixels at the usual text size; the picture inside should have the same size. */
  size?: number;
  className?: string;
  children: ReactNode;
}

/** From here on the glow is softer in proportion. */
const LARGE_PX = 60;

function blurRadius(size: number): number {
  const share = size < LARGE_PX ? 0.03 : 0.045;
  return Math.max(1, Math.round(size * share * 10) / 10);
}

/** A person's picture with a flame of their colour behind it while they are online. */
export function AuraAvatar({ active, owner, size = 46, className, children }: AuraAvatarProps) {
  const isBurning = useBurning();
  const color = auraColor(owner?.aura_color);
  const caption = owner?.aura_text?.trim();
  const box = useRef<HTMLSpanElement>(null);
  // pictures grow with the gaps around them, by classes like "size-10"
  const side = `calc(var(--spacing) * ${size / 4})`;
  return (
    <span
      ref={box}
      // lists are full of these: only those that glow need a layer of their own
      className={classes("inline-grid shrink-0 place-items-center", active && "relative isolate", className)}
      style={{ width: side, height: side }}
    >
      {active && (
        <span
          aria-hidden
          className="aura"
          style={{ "--aura": color, "--aura-blur": `${blurRadius(size)}px` } as CSSProperties}
        >
          {isBurning && <span />}
        </span>
      )}
      {children}
      {active && caption && <AuraTip anchor={box} color={color} text={caption} />}
    </span>
  );
}
