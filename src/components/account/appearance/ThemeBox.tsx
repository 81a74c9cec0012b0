import { type ReactNode, useLayoutEffect, useRef } from "react";
import { classes } from "@/components/kit";
import type { Theme } from "@/server/api/records";
import { applyThemeVars } from "@/stores/theme";

interface ThemeBoxProps {
  theme: Theme;
  className?: string;
  children: ReactNode;
}

/**
 * Dresses a picture of the client in a theme, whatever the client wears. What stands in it is plain markup: parts of
 * the kit ask for the client's own look. Nobody can touch it, and screen readers pass it by.
 */
export function ThemeBox({ theme, className, children }: ThemeBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (box.current) applyThemeVars(box.current, theme);
  }, [theme]);
  return (
    // the text's colour is inherited as it was computed, so it has to be set anew in here
    <div ref={box} inert aria-hidden className={classes("bg-background text-foreground", className)}>
      {children}
    </div>
  );
}
