/*
 * Shows a profile at its own address, for visitors who follow a link. Without an access token they
 * go to sign in, and "next" carries the way back. Otherwise the record is loaded by name, with
 * notes for loading, a missing person and an error, and a found record is drawn as a full page. An
 * "app" parameter is taken out of the address first, and only then does the bot's app open.
 */
import { AppWindow, MessageCircle } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { Navigate, useLocation, useParams, useSearchParams } from "react-router";
import {
  Avatar,
  Button,
  CachedImage,
  DownloadLine,
  MaskIcon,
  PublicNote,
  PublicPage,
  SettingsNote,
  Spinner,
} from "@/components/kit";
import { SavedGallery } from "@/components/media/saved";
import { openMiniApp } from "@/components/mini-apps/opening";
import { useT } from "@/platform/i18n";
import { shareProfileLink, tellShared } from "@/platform/links";
import { api, hasAccessToken, mediaUrl } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { useOwnProfile } from "@/stores/profile";
import { AvatarZoom } from "./AvatarZoom";
import { useSavedPreview } from "./facts";
import { Bio, Facts, SavedPreview } from "./sections";
import { useWriting } from "./writing";

/** A person or a bot by their name, for everybody who has their link; "?app" opens a bot's app at once. */
export default function PublicProfile() {
  const { username = "" } = useParams();
  const { search } = useLocation();
  if (!hasAccessToken()) {
    // the name comes decoded, and may hold "?" and "#"
    const path = `/u/${encodeURIComponent(username)}${search}`;
    // The path is encoded once more because it becomes a value in another query. For the name
    // "a?b" with "?app", path is "/u/a%3Fb?app" and next is "%2Fu%2Fa%253Fb%3Fapp". Replacing the
    // history entry keeps Back from landing here and being sent to sign in again.
    return <Navigate to={`/auth?next=${encodeURIComponent(path)}`} replace />;
  }
  // The key starts a fresh Page for another name, so the person before is not shown while the next
  // one loads.
  return <Page key={username} username={username} />;
}

/**
 * Only this exact message counts as "no such person"; whatever else is thrown, even a value that
 * is no Error, gives the general error note.
 */
const isUnknown = (error: unknown): boolean => error instanceof Error && error.message === "not_found";

function Page({ username }: { username: string }) {
  const t = useT();
  // One state holds either a progress word or the record, so two of the notes cannot show
  // together; the typeof check below picks out the record.
  const [profile, setProfile] = useState<ProfileRecord | "loading" | "missing" | "error">("loading");
  useEffect(() => {
    // Turned off on unmount or for another name, so a late answer sets nothing.
    let isHere = true;
    api.getProfileByUsername(username).then(
      (found) => isHere && setProfile(found),
      (error) => isHere && setProfile(isUnknown(error) ? "missing" : "error"),
    );
    return () => {
      isHere = false;
    };
  }, [username]);
  return (
    <PublicPage title={t("Профиль")}>
      {profile === "loading" && (
        <PublicNote>
          <Spinner />
          {t("Загрузка…")}
        </PublicNote>
      )}
      {profile === "missing" && (
        <PublicNote>
          <strong className="text-title text-foreground">{t("Такого пользователя нет")}</strong>
          {t("Ссылка устарела или ник изменился.")}
        </PublicNote>
      )}
      {profile === "error" && <PublicNote>{t("Не удалось загрузить профиль.")}</PublicNote>}
      {typeof profile === "object" && <Person profile={profile} />}
    </PublicPage>
  );
}

/** Opens the bot's app if the link asked for it: once, or a reload and another language would open it again. */
function useLinkedApp({ is_bot, webapp_url }: ProfileRecord, openApp: () => void): void {
  const [query, setQuery] = useSearchParams();
  // Carries the wish from the run that finds "app" to the run after its removal. A ref does this
  // without another draw.
  const isWanted = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the address alone asks for it
  useEffect(() => {
    if (!query.has("app")) {
      // only now: an app folds itself when the address changes under it
      if (isWanted.current) openApp();
      // Cleared so that a later change of the query opens nothing unless it brings "app" again.
      isWanted.current = false;
      return;
    }
    // For a bot at "?app&x=1" this becomes true and the address becomes "?x=1"; that change runs
    // the effect again, which now opens the app. A person, or a bot without an app, loses the
    // parameter too, but nothing opens.
    isWanted.current = Boolean(is_bot && webapp_url);
    // Works on a copy, so the router's own object stays as it is and the other parameters are
    // kept.
    const rest = new URLSearchParams(query);
    rest.delete("app");
    // Without replace, Back would return to the address with "app" and open the app once more.
    setQuery(rest, { replace: true });
  }, [query]);
}

function Person({ profile }: { profile: ProfileRecord }) {
  const t = useT();
  const { id, username, bio, is_bot, webapp_url, webapp_title, avatar_url, cover_url } = profile;
  // False also while the own profile is not there yet; until then the page treats the visitor as
  // somebody else and offers to write.
  const isOwn = useOwnProfile()?.id === id;
  const saved = useSavedPreview(id);
  // The card passes its onClose here; a page has nothing to close, hence the empty function.
  const { isOpening, write } = useWriting(profile, () => {}, { replace: true });
  const [isGalleryOpen, setGalleryOpen] = useState(false);
  const openApp = () => void openMiniApp({ botId: id, botName: username });
  // Called here and not in Page because it needs the loaded record to tell whether there is an app
  // to open.
  useLinkedApp(profile, openApp);
  return (
    <>
      {cover_url && <CachedImage src={mediaUrl(cover_url)} className="h-36 w-full rounded-card" />}
      <header className="flex flex-wrap items-center gap-4">
        <AvatarZoom url={avatar_url} name={username}>
          <Avatar id={id} avatarUrl={avatar_url} className="size-26" />
        </AvatarZoom>
        <div className="grid min-w-0 flex-[1_1_6.5rem] gap-1">
          <h2 className="text-large font-bold wrap-anywhere">{username}</h2>
          <p className="line-clamp-2 text-small text-muted-foreground">
            {bio?.trim().split("\n")[0] || t("Статус не указан")}
          </p>
          {is_bot && (
            <span className="justify-self-start rounded-pill bg-surface-4 px-2.5 py-0.5 text-small">
              {t("бот")}
            </span>
          )}
        </div>
      </header>
      <div className="flex flex-wrap gap-2 *:max-w-full *:flex-auto *:whitespace-nowrap">
        {!isOwn && (
          <Button disabled={isOpening} onClick={write}>
            <MessageCircle size={18} aria-hidden />
            {t(isOpening ? "Открываю…" : is_bot ? "Начать" : "Написать")}
          </Button>
        )}
        {is_bot && webapp_url && (
          <Button variant="secondary" onClick={openApp}>
            <AppWindow size={18} aria-hidden />
            <span className="truncate">{webapp_title || t("Приложение")}</span>
          </Button>
        )}
        <Button variant="secondary" onClick={() => void shareProfileLink(username).then(tellShared)}>
          <MaskIcon name="share" size={[16, 18]} />
          {t("Поделиться")}
        </Button>
      </div>
      {isOwn && (
        <SettingsNote>{t("Это ваш профиль — так его увидят те, кому вы отправите ссылку.")}</SettingsNote>
      )}
      <div>
        <Bio profile={profile} />
        <SavedPreview saved={saved} onOpen={() => setGalleryOpen(true)} />
        {/* not before the pictures have loaded: they would push these rows away under a finger */}
        {saved && <Facts profile={profile} />}
      </div>
      <DownloadLine />
      {isGalleryOpen && (
        <SavedGallery
          own={isOwn}
          profileId={id}
          title={isOwn ? t("Мои сохранёнки") : t("Сохранёнки {name}", { name: username })}
          onClose={() => setGalleryOpen(false)}
        />
      )}
    </>
  );
}
