import { useState } from "react";
import { useSoftStyle } from "@/stores/theme";
import type { StickerPickerProps } from "./StickerPicker";
import { firstTab, panelSize } from "./tabs";

/** Keeps the panel's place while its code comes. */
export function PanelGround(props: StickerPickerProps) {
  const isSoft = useSoftStyle();
  const [tab] = useState(() => firstTab(props));
  return <div style={panelSize(isSoft, tab)} />;
}
