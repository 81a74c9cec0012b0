import { Copy } from "lucide-react";
import type { MouseEvent } from "react";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";

/** Says nothing when the page may not use the clipboard: the text can still be selected. */
async function copyCodeText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    toast.success(translate("Код скопирован"));
  } catch {
    // no clipboard here
  }
}

const copyOnTap = (text: string) => (event: MouseEvent) => {
  event.stopPropagation();
  void copyCodeText(text);
};

/** A few characters of code in a line. */
export function InlineCode({ text }: { text: string }) {
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: selecting and copying by key works
    <code
      data-own-taps
      className="cursor-pointer rounded-bubble-tail tint-12 box-decoration-clone px-1 py-0.5 font-mono text-[0.9em]"
      onClick={copyOnTap(text)}
    >
      {text}
    </code>
  );
}

/** Lines of code with their breaks. */
export function CodeBlock({ text }: { text: string }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: selecting and copying by key works
    <span
      data-own-taps
      className="my-1 block cursor-pointer overflow-hidden rounded-bubble-tail tint-10 text-[0.9em]"
      onClick={copyOnTap(text)}
    >
      <span className="flex items-center justify-end gap-1 border-current/15 border-b px-2.5 py-1 font-sans text-tiny select-none">
        copy
        <Copy size={12} aria-hidden />
      </span>
      <code className="block overflow-x-auto px-2.5 py-2 font-mono whitespace-pre-wrap">{text}</code>
    </span>
  );
}
