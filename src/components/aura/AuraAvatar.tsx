import "./aura.css";
import { type CSSProperties, type ReactNode, useState } from "react";
import { classes } from "@/components/kit";
import { useStore } from "@/lib/store";
import { AuraTip } from "./AuraTip";
import { isAuraAnimated } from "./animation";
import { DEFAULT_AURA_COLOR } from "./colors";

/** Anybody with an aura: a member of a chat, a person found, the own profile. */
export interface AuraOwner {
  aura_color?: string | null;
  aura_text?: string | null;
}

export interface AuraAvatarProps {
  /** The person is online: the aura burns. */
  active: boolean;
  owner?: AuraOwner | null;
  /** Pixels; the picture inside should have the same size. */
  size?: number;
  className?: string;
  children: ReactNode;
}

/** Other people's colours end up in styles: anything but a colour could load an address of theirs. */
function colorOf(owner: AuraOwner | null | undefined): string {
  const color = owner?.aura_color?.trim() ?? "";
  return /^#[\da-f]{6}$/i.test(color) ? color : DEFAULT_AURA_COLOR;
}

/** Large auras are softer in proportion. */
function blurRadius(size: number): number {
  const share = size < 60 ? 0.03 : 0.045;
  return Math.max(1, Math.round(size * share * 10) / 10);
}

/** A person's picture with a flame of their colour behind it while they are online. */
export function AuraAvatar({ active, owner, size = 46, className, children }: AuraAvatarProps) {
  const isAnimated = useStore(isAuraAnimated);
  const color = colorOf(owner);
  const caption = owner?.aura_text?.trim();
  const [box, setBox] = useState<HTMLElement | null>(null);
  return (
    <span
      ref={setBox}
      className={classes("relative isolate inline-grid shrink-0 place-items-center", className)}
      style={{ width: size, height: size }}
    >
      {active && (
        <span
          aria-hidden
          data-still={!isAnimated || undefined}
          className="aura"
          style={{ "--aura": color, "--aura-blur": `${blurRadius(size)}px` } as CSSProperties}
        >
          <span />
          <span />
          <span />
        </span>
      )}
      {children}
      {active && caption && <AuraTip anchor={box} color={color} text={caption} />}
    </span>
  );
}
