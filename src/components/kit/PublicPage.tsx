import type { ReactNode } from "react";
import { desktopBridge, isPhoneApp, publicWebBase } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { BackButton, PageHeader } from "./PageHeader";

/** The page behind a shared link. There may be no other screen before it: the way back leads to the chats. */
export function PublicPage({ title, children }: { title: string; children: ReactNode }) {
  const t = useT();
  return (
    <div className="text-first relative flex h-full flex-col bg-background">
      <PageHeader
        title={title}
        left={<BackButton label={t("К чатам")} onBack={() => navigate("/chat", { replace: true })} />}
      />
      <main data-scroll className="under-header min-h-0 flex-1 overflow-y-auto">
        <div className="mx-auto flex min-h-full max-w-112 flex-col gap-5 px-4 pt-6 pb-[calc(var(--sab)+24px)]">
          {children}
        </div>
      </main>
    </div>
  );
}

/** In place of what the link should have shown. */
export const PublicNote = ({ children }: { children: ReactNode }) => (
  <p role="status" className="m-auto grid justify-items-center gap-3 text-center text-muted-foreground">
    {children}
  </p>
);

/** The last line of such a page, for those who look at it in a browser. */
export function DownloadLine() {
  const t = useT();
  if (isPhoneApp() || desktopBridge()) return null;
  return (
    <p className="mt-auto text-center text-small text-muted-foreground">
      {t("Удобнее в приложении —")}{" "}
      <a
        href={`${publicWebBase()}#download`}
        target="_blank"
        rel="noopener noreferrer"
        className="text-primary underline"
      >
        {t("скачать OVK")}
      </a>
    </p>
  );
}
