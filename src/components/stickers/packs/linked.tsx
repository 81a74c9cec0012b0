/** What the pages of all packs share that a link opens. */
import type { ComponentType, ReactNode } from "react";
import { Navigate, useLocation, useParams } from "react-router";
import { HeaderIconButton, MaskIcon, SettingsPage, Spinner } from "@/components/kit";
import { copyText } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { signInPath } from "@/platform/links";
import { toast } from "@/platform/toast";
import { type Asked, hasAccessToken } from "@/server/api";
import { AdultBadge } from "./AdultLock";

/** Makes a route of a pack's page. */
export function openedByLink(Page: ComponentType<{ id: string }>) {
  return function LinkedPage() {
    const { id = "" } = useParams();
    const { pathname } = useLocation();
    // somebody who isn't signed in would read that a good pack doesn't exist
    if (!hasAccessToken()) return <Navigate to={signInPath(pathname)} replace />;
    return <Page key={id} id={id} />;
  };
}

interface LinkedPackPageProps<Pack> {
  title: string;
  /** The link that others open the pack with: it can be copied before anybody knows whether there is one. */
  link: string;
  pack: Asked<Pack>;
  children: (pack: Pack) => ReactNode;
}

export function LinkedPackPage<Pack extends object>({
  title,
  link,
  pack,
  children,
}: LinkedPackPageProps<Pack>) {
  const t = useT();
  const copyLink = async () => {
    try {
      await copyText(link);
      toast.success(t("Ссылка скопирована"));
    } catch {
      toast.error(t("Не удалось скопировать"));
    }
  };
  return (
    <SettingsPage
      title={title}
      right={
        <HeaderIconButton label={t("Поделиться")} onClick={copyLink}>
          <MaskIcon name="share" size={[14, 17]} />
        </HeaderIconButton>
      }
      className="gap-4"
    >
      {pack.state === "loading" && (
        <p className="grid justify-items-center gap-3 py-16 text-row text-muted-foreground">
          <Spinner />
          {t("Загрузка…")}
        </p>
      )}
      {pack.state === "missing" && (
        <p className="py-16 text-center text-row text-muted-foreground">{t("Пак не найден или приватный")}</p>
      )}
      {pack.state === "ready" && children(pack.value)}
    </SettingsPage>
  );
}

interface PackHeadProps {
  picture: ReactNode;
  name: string;
  isAdult?: boolean;
  /** Whose it is, and how much is in it. */
  facts: readonly [author: string, count: string];
}

export const PackHead = ({ picture, name, isAdult, facts }: PackHeadProps) => (
  <header className="grid justify-items-center gap-1 text-center">
    <div className="mb-2 grid size-32 place-items-center">{picture}</div>
    <h2 className="max-w-full text-large font-bold text-balance wrap-anywhere">
      {name} {isAdult && <AdultBadge />}
    </h2>
    <p className="text-small text-muted-foreground">{facts.join(" · ")}</p>
  </header>
);
