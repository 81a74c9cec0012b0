export const AVATAR_SHAPES = ["square", "circle", "triangle", "diamond", "bar", "cross"] as const;
type AvatarShape = (typeof AVATAR_SHAPES)[number];
export const AVATAR_COLORS = ["#bc1c15", "#299248", "#f2f2f2", "#d97b19", "#244cb6", "#8a8a8a"] as const;
type AvatarColor = (typeof AVATAR_COLORS)[number];

/** 32 bits, unsigned: h = 33 h + c for every code unit. */
function avatarHash(text: string): number {
  let hash = 5381;
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 33) + text.charCodeAt(at)) >>> 0;
  return hash;
}

/** Which shape and colour stand for somebody without a picture; the same on every device. */
export function avatarLook(id: string | null | undefined): { shape: AvatarShape; color: AvatarColor } {
  const hash = avatarHash(id || "?");
  return { shape: AVATAR_SHAPES[hash % 6]!, color: AVATAR_COLORS[Math.floor(hash / 6) % 6]! };
}

const DRAWINGS = {
  square: <rect x="27" y="27" width="46" height="46" transform="rotate(-8 50 50)" />,
  circle: <circle cx="50" cy="48" r="26" />,
  triangle: <path d="M50 22 78 72H22z" />,
  diamond: <rect x="30" y="30" width="40" height="40" transform="rotate(45 50 50)" />,
  bar: <rect x="24" y="40" width="52" height="18" transform="rotate(-18 50 50)" />,
  cross: <path d="M42 22h16v20h20v16H58v20H42V58H22V42h20z" />,
} satisfies Record<AvatarShape, React.ReactElement>;

interface DefaultAvatarShapeProps {
  shape: AvatarShape;
  color: string;
  className?: string;
}

/** One shape. Without a class of its own it fills what it stands in. */
export function DefaultAvatarShape({ shape, color, className = "size-full" }: DefaultAvatarShapeProps) {
  return (
    <svg aria-hidden viewBox="0 0 100 100" className={className} fill={color}>
      {DRAWINGS[shape]}
    </svg>
  );
}
