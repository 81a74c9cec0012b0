import { useState } from "react";
import { MissingPart } from "@/components/kit";
import { useSoftStyle } from "@/stores/theme";
import type { StickerPickerProps } from "./StickerPicker";
import { firstTab, panelSize } from "./tabs";

/** Keeps the panel's place while its code comes, and says when it can't be had. */
export function PanelGround({ hasFailed, ...props }: StickerPickerProps & { hasFailed: boolean }) {
  const isSoft = useSoftStyle();
  const [tab] = useState(() => firstTab(props));
  return <div style={panelSize(isSoft, tab)}>{hasFailed && <MissingPart />}</div>;
}
