import type { ReactNode } from "react";
import { classes } from "@/components/kit";

/** A question that has to be answered before anything else in this chat: a card over its feed. */
export function Veil({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <div className="under-header absolute inset-0 z-5 flex flex-col bg-chat-canvas/80 backdrop-blur-sm">
      <div className="flex min-h-0 flex-1 flex-col p-4 wide:p-6">
        <section className={classes("plate-raised m-auto flex max-h-full w-full flex-col", className)}>
          {children}
        </section>
      </div>
    </div>
  );
}
