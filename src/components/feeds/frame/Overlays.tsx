/*
 * Turns the open overlays held in `state.overlays` into the sheets and dialogs over a feed. An
 * overlay with a post's key goes through `OfPost`, which looks the post up, and then to `Sheet`,
 * which picks the component by `kind`; the editor is the exception and gets only the key and the
 * desk. The others concern the feed or a user and are drawn directly. All of them close through
 * `state.close(kind)`, and a sheet that leads to another closes itself before it calls
 * `state.open`.
 */
import { useEffect } from "react";
import { shownOf } from "@/components/conversation/row";
import { EditPost } from "@/components/feeds/composer";
import { ChannelSettingsSheet } from "@/components/feeds/settings";
import { RepostToWallSheet, WallInfoSheet } from "@/components/feeds/wall";
import { ChatWallpaperSheet } from "@/components/media/wallpaper";
import { UserProfileModal } from "@/components/people/card";
import { ReportSheet } from "@/components/people/report";
import { ReactionSheet } from "@/components/stickers/reactions";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { type Row, refreshChat } from "@/stores/conversation";
import { togglePostReaction } from "./actions";
import { PostMenu } from "./menu/PostMenu";
import { BanDialog } from "./sheets/BanDialog";
import { Comments } from "./sheets/Comments";
import { Pictures } from "./sheets/Pictures";
import { Share } from "./sheets/Share";
import type { FeedState, Overlay } from "./state";

/** Whatever lies over the feed. */
export function Overlays({ state, onDeleted }: { state: FeedState; onDeleted: () => void }) {
  return useStore(state.overlays).map((overlay) => {
    const { kind, key } = overlay;
    // doesn't close with its post, as others do: it first has to give back the new words
    if (kind === "edit") {
      // Keyed by the post and not by `kind` as the others are: going on to edit another post
      // mounts a new editor instead of keeping the state of the last one.
      return <EditPost key={key} desk={state.desk} postKey={key} onClose={() => state.close(kind)} />;
    }
    // Also narrows the type: past this line only overlays without a post are left, and whatever is
    // neither a profile nor a wallpaper is drawn as `Info`.
    if (overlay.key !== undefined) return <OfPost key={kind} state={state} overlay={overlay} />;
    const onClose = () => state.close(kind);
    if (kind === "profile") return <UserProfileModal key={kind} userId={overlay.userId} onClose={onClose} />;
    return kind === "wallpaper" ? (
      <Wallpaper key={kind} state={state} onClose={onClose} />
    ) : (
      <Info key={kind} state={state} onClose={onClose} onDeleted={onDeleted} />
    );
  });
}

interface InfoProps {
  state: FeedState;
  onClose: () => void;
  /**
   * Reaches only the channel's settings; the Wall's sheet isn't given it.
   */
  onDeleted: () => void;
}

function Info({ state, onClose, onDeleted }: InfoProps) {
  const { feed } = state;
  // `Wallpaper` draws nothing without this record, so until it is there the settings get no
  // `openWallpaper`.
  const hasRecord = useStore(feed.posts.record, (record) => record !== null);
  if (feed.isWall) {
    // Closes the sheet first, so that the profile takes its place instead of lying over it.
    const openProfile = (userId: string) => {
      onClose();
      state.open({ kind: "profile", userId });
    };
    return <WallInfoSheet openProfile={openProfile} onClose={onClose} />;
  }
  const openWallpaper = () => {
    onClose();
    state.open({ kind: "wallpaper" });
  };
  return (
    <ChannelSettingsSheet
      feed={feed}
      openWallpaper={hasRecord ? openWallpaper : undefined}
      onDeleted={onDeleted}
      onClose={onClose}
    />
  );
}

/**
 * Draws nothing while the chat record is null. The role comes from the channel's store and the
 * rest from the chat record; as long as the role is unknown, `canShared` is false.
 */
function Wallpaper({ state: { feed }, onClose }: { state: FeedState; onClose: () => void }) {
  const chat = useStore(feed.posts.record);
  const role = useStore(feed.channel, (channel) => channel?.my_role);
  return (
    chat && (
      <ChatWallpaperSheet
        chat={chat}
        canShared={role === "owner" || role === "admin"}
        onClose={onClose}
        onChanged={() => void refreshChat(feed.posts)}
      />
    )
  );
}

/**
 * Every overlay that carries a post's key, except the editor, which `Overlays` handles earlier. A
 * new kind with a key lands here and needs its own case in `Sheet`.
 */
type PostOverlay = Exclude<Extract<Overlay, { key: string }>, { kind: "edit" }>;

/** Closes when its post is deleted. */
function OfPost({ state, overlay: { kind, key } }: { state: FeedState; overlay: PostOverlay }) {
  // A list that is null gives undefined just as a missing key does, so the overlay closes in both
  // cases.
  const post = useStore(state.feed.posts.list, (list) => list?.byKey.get(key));
  const isGone = post === undefined;
  // Closing changes a store, which must not happen during a render, so it waits for the effect.
  // Until then the `post &&` below keeps the sheet from being drawn without its post.
  useEffect(() => {
    if (isGone) state.close(kind);
  }, [isGone, state, kind]);
  return post && <Sheet state={state} kind={kind} post={shownOf(post)} />;
}

function Sheet({ state, kind, post }: { state: FeedState; kind: PostOverlay["kind"]; post: Row }) {
  const t = useT();
  const onClose = () => state.close(kind);
  const { isWall, chatId, channel } = state.feed;
  // The type of `kind` leaves exactly these cases, so there is no default.
  switch (kind) {
    case "menu":
      return <PostMenu state={state} post={post} onClose={onClose} />;
    case "ban":
      return <BanDialog post={post} onClose={onClose} />;
    case "report":
      return (
        <ReportSheet
          target={{ type: "message", id: post.id }}
          title={t("Жалоба на пост")}
          onClose={onClose}
        />
      );
    case "repost":
      return <RepostToWallSheet channelId={chatId} post={post} onClose={onClose} />;
    case "comments":
      return <Comments state={state} post={post} onClose={onClose} />;
    case "pictures":
      return <Pictures state={state} postKey={post._key} onClose={onClose} />;
    case "share":
      return <Share state={state} post={post} onClose={onClose} />;
    case "reactions":
      // The title for the way back is read with `get()`, without subscribing: a name that changes
      // while the sheet is open gets in only with the next render.
      return (
        <ReactionSheet
          open
          onClose={onClose}
          onPick={(_, pick) => {
            // Closes at once and doesn't wait for the server. The reaction is sent by key, so
            // `togglePostReaction` looks the post up again in the list.
            onClose();
            togglePostReaction(state, post._key, pick);
          }}
          returnTo={
            isWall
              ? { path: "/wall" }
              : { path: "/chat", state: { chatId, kind: "channel", title: channel.get()?.name } }
          }
        />
      );
  }
}
