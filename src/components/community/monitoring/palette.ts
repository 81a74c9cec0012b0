import { createContext, useContext, useEffect, useState } from "react";

export interface ChartPalette {
  first: string;
  second: string;
  good: string;
  warning: string;
  critical: string;
  grid: string;
  axis: string;
  surface: string;
}

/** A theme's variable as a colour that a canvas understands. */
function readVariable(style: CSSStyleDeclaration, name: string, fallback: string): string {
  const value = style.getPropertyValue(name).trim();
  if (value === "") return fallback;
  return /^-?[\d.]+(deg)? [\d.]+% [\d.]+%/.test(value) ? `hsl(${value})` : value;
}

function readPalette(): ChartPalette {
  const style = getComputedStyle(document.documentElement);
  const isDark = style.colorScheme.includes("dark");
  return {
    first: isDark ? "#3987e5" : "#2a78d6",
    second: isDark ? "#d95926" : "#eb6834",
    good: "#0ca30c",
    warning: "#fab219",
    critical: "#d03b3b",
    grid: readVariable(style, "--border", isDark ? "#333" : "#ddd"),
    axis: readVariable(style, "--subtle-foreground", isDark ? "#999" : "#666"),
    surface: readVariable(style, "--surface-2", isDark ? "#1a1a19" : "#fcfcfb"),
  };
}

/** The colours of the figures, read anew when the theme changes. */
export function useChartPalette(): ChartPalette {
  const [palette, setPalette] = useState(readPalette);
  useEffect(() => {
    const renew = () =>
      setPalette((now) => {
        const next = readPalette();
        // the old object when no colour differs: a new one would build all charts anew
        return JSON.stringify(next) === JSON.stringify(now) ? now : next;
      });
    renew();
    const observer = new MutationObserver(renew);
    observer.observe(document.documentElement, { attributeFilter: ["style", "class"] });
    return () => observer.disconnect();
  }, []);
  return palette;
}

const Palette = createContext<ChartPalette | null>(null);
export const PaletteProvider = Palette.Provider;

/** Needs a `PaletteProvider` above. */
export function usePalette(): ChartPalette {
  const palette = useContext(Palette);
  if (!palette) throw new Error("usePalette() needs a PaletteProvider above");
  return palette;
}
