import type { ReactNode } from "react";

/** What stands below a card. */
export const Note = ({ children }: { children: ReactNode }) => (
  <p className="px-4 pt-2 text-small text-muted-foreground">{children}</p>
);
