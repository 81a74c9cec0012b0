import type { ReactNode } from "react";
import { buttonLook, type IconName, MaskIcon, PageHeader } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { leavePage } from "@/platform/links";

export interface ComingScreenProps {
  /** The screen's own title, in Russian. */
  title: string;
  icon: IconName;
  /** What the user can do here already; else the way back. */
  children?: ReactNode;
}

/** Stands where a screen is still to come, so that every path leads somewhere. */
export function ComingScreen({ title, icon, children }: ComingScreenProps) {
  const t = useT();
  return (
    <div className="relative flex h-full flex-col">
      <PageHeader title={t(title)} onBack={leavePage} />
      <main className="under-header flex min-h-0 flex-1 flex-col items-center justify-center-safe gap-5 overflow-y-auto px-8 pb-[max(var(--sab)+3rem,var(--mint-nav-space,0px)+1rem)] text-center">
        <span className="grid size-24 place-items-center rounded-pill bg-accent-soft text-foreground">
          <MaskIcon name={icon} size={38} />
        </span>
        <p className="max-w-[19rem] text-row text-balance text-muted-foreground">
          {t("Этого экрана пока нет: он появится в одном из следующих обновлений.")}
        </p>
        {children ?? (
          <button type="button" className={buttonLook("secondary")} onClick={leavePage}>
            {t("Назад")}
          </button>
        )}
      </main>
    </div>
  );
}
