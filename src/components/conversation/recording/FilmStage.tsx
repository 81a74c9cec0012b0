/*
 * Lays a stage over the feed for a video note, with the camera picture or a placeholder in the
 * middle and the switches below it. `FilmStage` watches the press and its recorder and mounts
 * `Film` only when there is something to film, so the size observer lives no longer than the
 * stage. `Film` measures its own box and fits the picture into it.
 */
import { useLayoutEffect, useRef, useState } from "react";
import type { WindowState } from "@/components/conversation/state";
import { SkeletonLoader } from "@/components/kit";
import { TriangleCameraPreview, TriangleFrame } from "@/components/media/triangle";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { pressOf } from "./press-of";
import { CameraSwitches } from "./RecordControls";
import type { RecordPress } from "./RecordPress";

/** The switches stand below the picture. */
const BELOW_PX = 64;
/**
 * `unmeasured` holds only until the observer first reports the real box.
 */
const SIZE_PX = { least: 140, most: 320, unmeasured: 240 };

/**
 * The tightest of three limits wins: for a box of 360 × 600 they are 320, 280.8 and 536, which
 * gives 281. The lower bound is applied last, so a height of 180 gives 140, although only 116 are
 * left above the switches.
 */
const cameraPreviewSize = (width: number, height: number): number =>
  Math.round(Math.max(SIZE_PX.least, Math.min(SIZE_PX.most, 0.78 * width, height - BELOW_PX)));

/** Covers the feed with what the camera sees, while a video note is filmed. */
export function FilmStage({ state }: { state: WindowState }) {
  const press = pressOf(state);
  // Every state but `idle` counts, so the stage can stand with a placeholder before the recorder
  // runs, and it stays through `finishing`.
  const isStarting = useStore(press.state, ({ recordState }) => recordState !== "idle");
  const isVideo = useStore(press.state, ({ recordMode }) => recordMode === "video");
  const isRecording = useStore(press.recorder.state, ({ recording }) => recording);
  return isVideo && (isStarting || isRecording) ? <Film press={press} /> : null;
}

function Film({ press }: { press: RecordPress }) {
  const t = useT();
  const stage = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState(SIZE_PX.unmeasured);
  const { recordState, cancelArmed, flipped } = useStore(press.state);
  const { recording, stream, facing, canSwitch } = useStore(press.recorder.state);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      // `contentRect` leaves out the padding, so the room kept free at the top and bottom is
      // already off the height.
      const { width, height } = entry!.contentRect;
      setSize(cameraPreviewSize(width, height));
    });
    observer.observe(stage.current!);
    return () => observer.disconnect();
  }, []);
  const label = t(flipped ? "Треугольник вершиной вверх" : "Треугольник вершиной вниз");
  return (
    <div
      ref={stage}
      className="absolute inset-0 z-20 flex flex-col items-center justify-center gap-3 bg-background/60 px-3 pt-[calc(var(--glass-h,0px)+12px)] pb-[calc(var(--compose-h,0px)+12px)] backdrop-blur-md"
    >
      {recording ? (
        <TriangleCameraPreview
          stream={stream}
          facing={facing}
          flip={flipped}
          dimmed={cancelArmed || recordState === "finishing"}
          onToggleFlip={press.toggleFlip}
          size={size}
        />
      ) : (
        <TriangleFrame size={size} flip={flipped} onClick={press.toggleFlip} label={label}>
          <SkeletonLoader className="size-full" />
        </TriangleFrame>
      )}
      <div className="flex min-h-11 gap-3">
        {recording && <CameraSwitches press={press} canSwitch={canSwitch} />}
      </div>
    </div>
  );
}
