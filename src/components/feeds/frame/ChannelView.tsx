/*
 * Draws the screen of one channel or of the Wall around a state object that is made once per mount
 * and shared by the posts, buttons, composers and overlays. Post cards get their data and actions
 * through PostContext, and most of those actions just open an overlay on that state. The effects
 * tie the screen to the outside: they follow the feed, announce when it can be shown, refresh the
 * wallpaper and scroll to a linked post. When the screen turns inactive, following stops, a
 * pending deletion is finished and the overlays are removed, while the state itself stays.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { takePendingSearchJump } from "@/components/conversation/message-search";
import { type PostActions, PostContext, type PostSurroundings, playPosts } from "@/components/feeds/card";
import { ChannelComposer, WallComposer } from "@/components/feeds/composer";
import { usePlayerTop } from "@/components/kit";
import { ChatWallpaper } from "@/components/media/wallpaper";
import { openPlaylistPicker } from "@/components/music/playlists";
import { Cleanup } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { translate, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { useNarrowScreen } from "@/platform/viewport";
import { askUntilAnswered } from "@/server/api";
import { useBlockedUsers } from "@/stores/blocked";
import { openChat, wallState } from "@/stores/chats";
import { finishDelete, pendingDelete, refreshChat, useOwnId } from "@/stores/conversation";
import { followFeed, publisher, takeLinkedPost, wallLinks } from "@/stores/feeds";
import { fileTitle } from "@/stores/music";
import { useSoftStyle } from "@/stores/theme";
import type { ChannelViewProps } from ".";
import { deletePostWithUndo, togglePostReaction } from "./actions";
import { JumpButton, NewPostButton, SubscribeBar, UndoBar } from "./controls";
import { Header } from "./Header";
import { Overlays } from "./Overlays";
import { Posts } from "./Posts";
import { createFeedState, type FeedState } from "./state";

/** One channel, or the Wall. Another channel is another screen: nothing of the last one stays. */
export default function ChannelView(props: ChannelViewProps) {
  return <OpenFeed key={props.chatId} {...props} />;
}

function OpenFeed(props: ChannelViewProps) {
  const { chatId, isWall, title, active = true, onBack, onOpenChannel, onDeleted } = props;
  const t = useT();
  const blocked = useBlockedUsers();
  // Only the values of the first render go in: a later change to the blocked users doesn't reach
  // the state through this call. A new chatId does, because the key above mounts a fresh
  // component.
  const [state] = useState(() => createFeedState(chatId, isWall, blocked));
  const screen = useRef<HTMLElement>(null);
  const { feed } = state;
  const channel = useStore(feed.channel);
  const isNarrow = useNarrowScreen();
  // The hook has to stand left of &&. Behind isNarrow it would be skipped on wide screens, and
  // React needs the same hooks in each render.
  const isSoft = useSoftStyle() && isNarrow;
  const name = isWall ? t("Стена") : channel?.name || title || t("Канал");
  const surroundings = useSurroundings(state, onOpenChannel);

  useEffect(() => (active ? followFeed(chatId, isWall) : undefined), [chatId, isWall, active]);
  useEffect(() => (active ? state.translations.follow() : undefined), [state, active]);
  // This effect does nothing on its start; it only returns the cleanup, which runs when the screen
  // turns inactive or unmounts.
  useEffect(() => (active ? () => finishDeleteOf(chatId) : undefined), [chatId, active]);
  usePlayerTop(screen, active);
  useFeedReady(state);
  useWallpaper(state);
  useWantedPost(state, active);

  // A channel that is still null has not been loaded, so nobody counts as a visitor yet and the
  // subscribe bar doesn't flash up for members.
  const isVisitor = !isWall && channel !== null && !channel.my_role;
  const { isManager } = surroundings;
  // readers have no composer or button below the last post: little room is enough
  const readersFoot = !isWall && channel?.my_role ? "[--feed-foot:calc(var(--sab)+0.5rem)]" : "";
  return (
    <section
      ref={screen}
      aria-label={name}
      className="text-first relative isolate flex h-full flex-col bg-chat-canvas"
    >
      <Header
        feed={feed}
        title={name}
        isSoft={isSoft}
        onBack={onBack}
        onInfo={channel ? () => state.open({ kind: "info" }) : undefined}
      />
      <div className="relative isolate flex min-h-0 flex-1 flex-col">
        <Wallpaper state={state} isActive={active} />
        {/* 4.5rem until the composer is measured: with less for a moment the view would leave the feed's end */}
        <div
          className={`relative flex min-h-0 flex-1 flex-col ${isManager ? "[--feed-foot:calc(var(--compose-h,4.5rem)+1rem)] [--mint-nav-space:0px]" : readersFoot}`}
        >
          <PostContext value={surroundings}>
            <Posts state={state} />
          </PostContext>
          <div
            className={`pointer-events-none absolute inset-x-0 bottom-[calc(var(--mint-nav-space,0px)+var(--compose-h,0px)+1rem)] z-10 mx-auto flex max-w-200 items-end justify-end gap-3 px-4 [&>*]:pointer-events-auto ${isVisitor ? "mb-18" : ""}`}
          >
            <div className="mr-auto min-w-0">{isWall && <UndoBar feed={feed} />}</div>
            <JumpButton state={state} />
            {isWall && <NewPostButton state={state} />}
          </div>
          {isVisitor && <SubscribeBar feed={feed} />}
        </div>
        {isManager && (
          <ChannelComposer desk={state.desk} showEnd={state.position.jumpToBottom} isActive={active}>
            <UndoBar feed={feed} />
          </ChannelComposer>
        )}
        {isWall && <WallComposer desk={state.desk} showEnd={state.position.jumpToBottom} isActive={active} />}
      </div>
      {active && <Overlays state={state} onDeleted={onDeleted} />}
    </section>
  );
}

/** Leaving the feed ends the time to undo a deletion. */
function finishDeleteOf(chatId: string): void {
  // The pending deletion is shared between feeds, so one that belongs to another chat must be left
  // alone.
  if (pendingDelete.get()?.chatId === chatId) finishDelete();
}

function useSurroundings(state: FeedState, openChannel: ChannelViewProps["onOpenChannel"]): PostSurroundings {
  const { feed, shown, translations } = state;
  const ownId = useOwnId();
  const channel = useStore(feed.channel);
  const isWallAdmin = useStore(wallState, (wall) => feed.isWall && wall?.is_admin === true);
  // Kept stable between renders, since the context value below depends on it. The actions take
  // keys and look things up when called, so new posts don't require new functions.
  const actions = useMemo(
    (): PostActions => ({
      openMenu: (key) => state.open({ kind: "menu", key }),
      openProfile: (userId) => state.open({ kind: "profile", userId }),
      openChannel,
      toggleTranslation: (key) => void translations.toggleTranslationShown(key),
      react: (key, reaction) => togglePostReaction(state, key, reaction),
      openReactions: (key) => state.open({ kind: "reactions", key }),
      openComments: (key) => state.open({ kind: "comments", key }),
      edit: (key) => state.open({ kind: "edit", key }),
      share: (key) => state.open({ kind: "share", key }),
      remove: (key) => deletePostWithUndo(state, key),
      openImageViewer: (key) => state.open({ kind: "pictures", key }),
      // The list is read at the moment of playing, so it includes posts that arrived after these
      // actions were made.
      playAudio: (key, fromSeconds) => playPosts(shown.posts(), key, fromSeconds),
      addToPlaylist: (posts) =>
        openPlaylistPicker(
          posts.map(({ id, file_name }) => ({ key: id, title: fileTitle(file_name), message: id })),
        ),
    }),
    [state, shown, translations, openChannel],
  );
  // A new object here would render all readers of the context again, so it is rebuilt only when
  // one of its parts changes.
  return useMemo(() => {
    // False on the Wall even for its admin, who is covered by isWallAdmin. In a channel, owner and
    // admin manage, while any role is enough to react.
    const isManager = !feed.isWall && (channel?.my_role === "owner" || channel?.my_role === "admin");
    return {
      actions,
      publisher,
      ownId,
      channel,
      isWall: feed.isWall,
      mayReact: feed.isWall || Boolean(channel?.my_role),
      isManager,
      isWallAdmin,
      useTranslation: translations.useTranslation,
    };
  }, [actions, ownId, channel, feed, isWallAdmin, translations]);
}

/** The chat page waits for this before it moves the feed into view. Gives the undo. */
function announceFeedReady(chatId: string): () => void {
  // Waiting for a frame lets React's changes reach the page before the event is raised. The
  // returned undo keeps a feed that is left before then from announcing itself.
  const frame = requestAnimationFrame(() => raise("velk:feed-ready", { chatId }));
  return () => cancelAnimationFrame(frame);
}

/** Also ready: an empty feed, and one that couldn't be loaded. */
function useFeedReady({ feed }: FeedState): void {
  const isListed = useStore(feed.posts.list, (list) => list !== null);
  // Either condition is enough: posts may be listed while the first load still waits, and a load
  // that ended without posts is no longer "waiting". The list is read on its own line so that both
  // hooks run in each render.
  const isReady = useStore(feed.state, ({ first }) => first !== "waiting") || isListed;
  useEffect(() => (isReady ? announceFeedReady(feed.chatId) : undefined), [isReady, feed]);
}

function Wallpaper({ state: { feed }, isActive }: { state: FeedState; isActive: boolean }) {
  const record = useStore(feed.posts.record);
  return feed.isWall ? null : <ChatWallpaper info={record} isActive={isActive} />;
}

/** A channel's wallpaper stands in its record, which is loaded for it. */
function useWallpaper({ feed }: FeedState): void {
  useEffect(() => {
    if (feed.isWall) return;
    void refreshChat(feed.posts);
    return on("velk:wallpaper", ({ chat_id }) => {
      // The event's id is turned into a string first, so that a numeric one matches too; other
      // chats' events are ignored.
      if (String(chat_id) === feed.chatId) void refreshChat(feed.posts);
    });
  }, [feed]);
}

/** A link or a search hit leads to a post; also when its feed is open already. */
function useWantedPost(state: FeedState, isActive: boolean): void {
  const { feed, position } = state;
  useEffect(() => {
    if (!isActive) return;
    let stopLooking = () => {};
    const show = () => {
      const open = openChat.get();
      if (open && open.id !== feed.chatId) return; // the link leads to another feed, which is about to open
      // Both are asked only after the check above, so a feed that isn't the open one leaves the
      // target for the right one. A search hit goes first, and the linked post is not even asked
      // for when there is one.
      const postId = takePendingSearchJump(feed.chatId) ?? takeLinkedPost();
      if (!postId) return;
      // A newer target replaces the search for the last one, which could otherwise finish later
      // and scroll away from it. When there is no new target, the return above lets a running
      // search go on.
      stopLooking();
      // without a network nobody knows whether the post is still there
      stopLooking = askUntilAnswered(
        () => feed.reach(postId),
        (asked) => {
          // The notice covers three outcomes: an answer that isn't "ready", a ready one without a
          // key, and a key that reveal can't show.
          const key = asked.state === "ready" ? asked.value : null;
          if (!key || !position.reveal(key)) toast(translate("Пост не найден — возможно, удалён"));
        },
      );
    };
    // A target may have been set before this screen mounted or became active, and the
    // subscriptions below only report later changes.
    show();
    const cleanup = new Cleanup();
    // The arrow function reads the variable when the cleanup runs. Passing stopLooking itself
    // would register whatever it held now, and a search started later would go on after leaving.
    cleanup.add(() => stopLooking());
    // the chat that the link leads to may open only after this
    cleanup.add(openChat.subscribe(() => openChat.get()?.id === feed.chatId && show()));
    // a link to the Wall's posts opens no chat when the Wall is open already
    if (feed.isWall) cleanup.add(wallLinks.subscribe(show));
    return () => cleanup.run();
  }, [feed, position, isActive]);
}
