/*
 * Serves as the landing page of a shared channel link. Without an access token it redirects to
 * sign-in, handing over a path that keeps the channel and the post; otherwise it loads the channel
 * by its handle and shows a loading, missing or error note, or the channel's card. From the card
 * the user subscribes or just looks, and both ways lead to the chat screen, with the linked post
 * passed to linkPost on the way.
 */
import { Radio } from "lucide-react";
import { useEffect, useState } from "react";
import { Navigate, useParams, useSearchParams } from "react-router";
import {
  Avatar,
  Button,
  DownloadLine,
  MaskIcon,
  PublicNote,
  PublicPage,
  Spinner,
  useIsHere,
} from "@/components/kit";
import { plural, useT } from "@/platform/i18n";
import { type ChatRouteState, navigate, shareChannelLink, signInPath, tellShared } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api, hasAccessToken } from "@/server/api";
import type { ChannelRecord } from "@/server/api/records";
import { linkPost } from "@/stores/feeds";

/** A channel by its name, for everybody who has its link; "?post=" names one of its posts. */
export default function PublicChannel() {
  const { handle = "" } = useParams();
  const postId = useSearchParams()[0].get("post");
  if (!hasAccessToken()) {
    // Both parts are encoded again because the router hands them over decoded: handle "a b" with
    // post "7" becomes /c/a%20b?post=7.
    const path = `/c/${encodeURIComponent(handle)}${postId ? `?post=${encodeURIComponent(postId)}` : ""}`;
    return <Navigate to={signInPath(path)} replace />;
  }
  // The key remounts the page for another handle, so its state starts at "loading" instead of
  // showing the previous channel until the new answer comes.
  return <Page key={handle} handle={handle} postId={postId} />;
}

/**
 * Tells a channel that doesn't exist from a failed request; another message, or a thrown value
 * that isn't an Error, counts as a failure to load.
 */
const isUnknown = (error: unknown): boolean => error instanceof Error && error.message === "not_found";

function Page({ handle, postId }: { handle: string; postId: string | null }) {
  const t = useT();
  // The three strings stand for the states without a record, so typeof "object" is enough to
  // recognise a loaded channel.
  const [channel, setChannel] = useState<ChannelRecord | "loading" | "missing" | "error">("loading");
  useEffect(() => {
    // Belongs to this run of the effect: an answer arriving after unmount or a change of handle is
    // ignored.
    let isHere = true;
    api.getChannelByHandle(handle).then(
      (found) => isHere && setChannel(found),
      (error) => isHere && setChannel(isUnknown(error) ? "missing" : "error"),
    );
    return () => {
      isHere = false;
    };
  }, [handle]);
  return (
    <PublicPage title={t("Канал")}>
      {channel === "loading" && (
        <PublicNote>
          <Spinner />
          {t("Загрузка…")}
        </PublicNote>
      )}
      {channel === "missing" && (
        <PublicNote>
          <strong className="text-title text-foreground">{t("Такого канала нет")}</strong>
          {t("Ссылка устарела или канал удалён.")}
        </PublicNote>
      )}
      {channel === "error" && <PublicNote>{t("Не удалось загрузить канал.")}</PublicNote>}
      {typeof channel === "object" && <ChannelCard channel={channel} postId={postId} />}
    </PublicPage>
  );
}

function ChannelCard({ channel, postId }: { channel: ChannelRecord; postId: string | null }) {
  const t = useT();
  const { id, name, username, avatar_url, description, subscribers_count = 0, my_role } = channel;
  // Names the way being taken, null when idle. It disables both ways in, while the spinner shows
  // only on the subscribe button.
  const [opening, setOpening] = useState<"subscribe" | "look" | null>(null);
  const isHere = useIsHere();
  // Only a thrown error stops here and frees the buttons again. A subscription answered without an
  // id reports its failure and still goes on to the chat.
  const open = async (way: "subscribe" | "look") => {
    setOpening(way);
    try {
      // a channel that refuses the subscription opens all the same: it may still be read
      if (way === "subscribe" && !(await api.subscribeChannel(id)).id) {
        toast.error(t("Не удалось подписаться"));
      }
    } catch {
      toast.error(t("Не удалось открыть канал"));
      setOpening(null);
      return;
    }
    // The user may have left during the request, and navigating now would pull them away from
    // where they went.
    if (!isHere.current) return;
    // Handed over separately, as the route state below carries only the channel.
    if (postId) linkPost(postId);
    const state: ChatRouteState = { chatId: id, kind: "channel", title: name };
    // Replacing the history entry keeps the back button from returning to this page.
    navigate("/chat", { replace: true, state });
  };
  const readers = plural(subscribers_count, "{n} подписчик", "{n} подписчика", "{n} подписчиков");
  const isBusy = opening !== null;
  return (
    <>
      <header className="flex flex-wrap items-center gap-4">
        {avatar_url ? (
          <Avatar id={id} avatarUrl={avatar_url} className="size-26" />
        ) : (
          <span className="grid size-26 shrink-0 place-items-center rounded-avatar bg-surface-4">
            <Radio size={40} aria-hidden />
          </span>
        )}
        <div className="min-w-0 flex-[1_1_6.5rem]">
          <h2 className="text-large font-bold wrap-anywhere">{name}</h2>
          <p className="text-small text-muted-foreground">
            {readers}
            {username && ` · @${username}`}
          </p>
        </div>
      </header>
      <div className="grid gap-2">
        {my_role ? (
          <Button disabled={isBusy} onClick={() => open("look")}>
            {t(isBusy ? "Открываю…" : "Открыть канал")}
          </Button>
        ) : (
          <>
            <Button busy={opening === "subscribe"} disabled={isBusy} onClick={() => open("subscribe")}>
              {t("Подписаться")}
            </Button>
            <Button variant="secondary" disabled={isBusy} onClick={() => open("look")}>
              {t("Посмотреть")}
            </Button>
          </>
        )}
        <Button variant="ghost" onClick={() => void shareChannelLink(channel).then(tellShared)}>
          <MaskIcon name="share" size={[16, 18]} />
          {t("Поделиться")}
        </Button>
      </div>
      {description && (
        <section className="plate grid gap-1 p-4">
          <h3 className="text-small text-muted-foreground">{t("О канале")}</h3>
          <p className="text-row wrap-anywhere whitespace-pre-wrap">{description}</p>
        </section>
      )}
      <DownloadLine />
    </>
  );
}
