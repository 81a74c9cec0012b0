import type { ReactNode } from "react";
import { leavePage } from "@/platform/links";
import { classes } from "./classes";
import { PageHeader, type PageHeaderProps } from "./PageHeader";

interface SettingsPageProps extends PageHeaderProps {
  /** Gives the column its gaps. */
  className?: string;
  children: ReactNode;
}

/** A page of cards below each other, no wider than one reads with ease. Somebody may come to it by its address. */
export const SettingsPage = ({ onBack = leavePage, className, children, ...header }: SettingsPageProps) => (
  <div className="text-first relative flex h-full flex-col bg-background">
    <PageHeader {...header} onBack={onBack} />
    <main data-scroll className="under-header min-h-0 flex-1 overflow-y-auto">
      <div
        className={classes(
          "mx-auto flex max-w-[40rem] flex-col px-4 pt-3 pb-[calc(var(--sab)+24px)]",
          className,
        )}
      >
        {children}
      </div>
    </main>
  </div>
);
