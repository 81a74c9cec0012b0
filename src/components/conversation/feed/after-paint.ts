import { after } from "@/platform/cleanup";

/** Once the next frame is on the screen: nobody waits for what is done then, and reading sizes costs nothing. */
export function afterPaint(act: () => void): () => void {
  let stopWaiting = () => {};
  const frame = requestAnimationFrame(() => {
    stopWaiting = after(0, act);
  });
  return () => {
    cancelAnimationFrame(frame);
    stopWaiting();
  };
}
