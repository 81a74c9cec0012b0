import type { WindowState } from "@/components/conversation/window";

/** Stands in the composer while nothing is typed. Nothing is recorded yet. */
export function RecordControls(_: { state: WindowState }) {
  return null;
}
