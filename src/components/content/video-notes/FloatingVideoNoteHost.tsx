import { lazyPart } from "@/platform/lazy";
import { useVideoNoteSelector } from "./state";

const FloatingVideoNote = lazyPart(() => import("./FloatingVideoNote"));

/** Stands beside the screens for the whole session: a note goes on when its chat is left. */
export function FloatingVideoNoteHost() {
  const isFloating = useVideoNoteSelector(({ note, mode }) => note !== null && mode === "float");
  return isFloating && <FloatingVideoNote />;
}
