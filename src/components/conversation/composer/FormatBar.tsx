/*
 * Draws a toolbar of text styles while something is selected in the field. A table of kinds drives
 * the buttons, and each press hands its mark to the field's toggleMark, which Desk also calls for
 * keyboard shortcuts, so both ways change the text alike. Nothing is held here: whether there is a
 * selection comes from the field's own store.
 */
import {
  Bold,
  CodeXml,
  EyeOff,
  Italic,
  type LucideIcon,
  Shuffle,
  SquareCode,
  Strikethrough,
  Underline,
} from "lucide-react";
import type { ReactNode } from "react";
import { IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { MarkType } from "@/platform/markup";
import { useStore } from "@/platform/store";
import { usePress } from "./pressing";
import type { ComposerField } from "./text/ComposerField";
import { hasSelectionMenu } from "./text/selection-menu";

const draw = (Icon: LucideIcon) => <Icon size={20} />;

/**
 * Built once as the module loads, so the labels stay Russian source strings here and go through t
 * at each render.
 */
const KINDS: ReadonlyArray<[kind: MarkType, label: string, icon: ReactNode]> = [
  ["bold", "Жирный", draw(Bold)],
  ["italic", "Курсив", draw(Italic)],
  ["underline", "Подчёркнутый", draw(Underline)],
  ["strike", "Зачёркнутый", draw(Strikethrough)],
  ["code", "Моноширинный", draw(CodeXml)],
  ["pre", "Блок кода", draw(SquareCode)],
  ["spoiler", "Спойлер", draw(EyeOff)],
  ["zalgo", "Зальго", "Z̷͔͐"],
  ["scramble", "Перемешать буквы", draw(Shuffle)],
];

/** For the words selected in the field; phones have their own menu there. */
export function FormatBar({ field }: { field: ComposerField }) {
  const t = useT();
  const hasSelection = useStore(field.hasSelection);
  // Comes after both hooks, as React wants the same hooks in each render.
  if (!hasSelection || hasSelectionMenu()) return null;
  return (
    <div
      role="toolbar"
      aria-label={t("Форматирование")}
      className="focus-inside flex gap-1 overflow-x-auto px-1 pb-1.5"
    >
      {KINDS.map(([kind, label, icon]) => (
        <FormatButton key={kind} label={t(label)} onPress={() => field.toggleMark(kind)}>
          {icon}
        </FormatButton>
      ))}
    </div>
  );
}

/**
 * A component of its own because usePress is a hook, and hooks can't be called inside the bar's
 * loop.
 */
function FormatButton(props: { label: string; onPress: () => void; children: ReactNode }) {
  const button = usePress(props.onPress);
  return (
    <IconButton ref={button} label={props.label} className="text-row font-semibold">
      {props.children}
    </IconButton>
  );
}
