import { classes, SkeletonLoader } from "@/components/kit";

/** A picture of a few pixels that stands in for the real one. */
export function BlurredPreview({ src }: { src: string }) {
  return (
    <img
      src={src}
      alt=""
      aria-hidden
      decoding="sync"
      draggable={false}
      // enlarged: the blur's pale edge stays outside
      className="pointer-events-none absolute inset-0 size-full scale-112 object-cover blur-[10px] select-none"
    />
  );
}

export function MediaPlaceholder({ className }: { className?: string }) {
  return <SkeletonLoader className={classes("absolute inset-0", className)} />;
}
