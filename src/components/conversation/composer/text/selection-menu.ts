import { Cleanup } from "@/platform/cleanup";
import { isMarkType } from "@/platform/markup";
import type { ComposerField } from "./ComposerField";

declare global {
  interface Window {
    /** The phone's own menu over a selection formats through it. */
    __velkFormat?: (kind: string) => void;
    webkit?: { messageHandlers?: { velkComposeSel?: { postMessage(value: 0 | 1): void } } };
  }
}

const handler = () => window.webkit?.messageHandlers?.velkComposeSel;

/** Whether the host offers formatting where it offers to copy. */
export const hasSelectionMenu = (): boolean => handler() !== undefined;

/** Lets the host's menu format the words selected in the field, until undone. */
export function connectSelectionMenu(field: ComposerField): () => void {
  const format = (kind: string) => {
    if (isMarkType(kind)) field.toggleMark(kind);
  };
  const tell = () => handler()?.postMessage(field.hasSelection.get() ? 1 : 0);
  const cleanup = new Cleanup();
  window.__velkFormat = format;
  cleanup.add(() => {
    if (window.__velkFormat === format) delete window.__velkFormat;
  });
  cleanup.add(field.hasSelection.subscribe(tell));
  return () => cleanup.run();
}
