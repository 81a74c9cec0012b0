import { useEffect, useRef } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { TriangleFrame } from "./TriangleFrame";

interface TriangleCameraPreviewProps {
  stream: MediaStream | null;
  dimmed?: boolean;
  /** The front camera shows people as a mirror does. */
  facing: "user" | "environment";
  flip: boolean;
  onToggleFlip?: () => void;
  size?: number;
}

/** What the camera sees while a note is filmed. A tap turns the triangle over. */
export function TriangleCameraPreview(props: TriangleCameraPreviewProps) {
  const { stream, dimmed = false, facing, flip, onToggleFlip, size = 160 } = props;
  const t = useT();
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    if (!element || !stream) return;
    element.srcObject = stream;
    element.play().catch(() => {});
    return () => {
      // releases the stream: else the camera's light would stay on
      element.srcObject = null;
    };
  }, [stream]);
  return (
    <TriangleFrame
      size={size}
      flip={flip}
      onClick={onToggleFlip}
      label={t(flip ? "Треугольник вершиной вверх" : "Треугольник вершиной вниз")}
    >
      <video
        ref={video}
        muted
        playsInline
        tabIndex={-1}
        className={classes(
          "absolute inset-0 size-full object-cover transition-opacity",
          dimmed && "opacity-40",
          facing === "user" && "-scale-x-100",
        )}
      />
    </TriangleFrame>
  );
}
