/*
 * Decides whether the main screen can be drawn and then joins the chat stores, the route and the
 * list into a narrow or a wide layout. `ChatPage` deals with sign-in and with returning to a chat;
 * `OwnChats` starts the effects that tie the open chat to the section, the back action and live
 * updates. The list is a separate memoized branch that reads its records from the store, so a new
 * message redraws it without the layout around it. Which chat is open lives in the `openChat`
 * store, and the list changes it through the functions of `opening`.
 */
import { memo, useDeferredValue, useEffect, useMemo } from "react";
import { useNavigate } from "react-router";
import { EmailPromptSheet } from "@/components/account/email";
import { ChatList, type ChatListProps } from "@/components/chats/chat-list";
import { TermsGate } from "@/components/shell/legal";
import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { appLog, describeLogValue } from "@/platform/log";
import { setOtaRouteState } from "@/platform/ota";
import { useStore } from "@/platform/store";
import { useNarrowScreen } from "@/platform/viewport";
import { hasAccessToken } from "@/server/api";
import type { Chat, ChatKind } from "@/server/api/records";
import { signOut } from "@/server/session";
import {
  chatList,
  drawnChats,
  isFirstLoadOver,
  openChat,
  recordOf,
  refreshChats,
  savedChat,
  titleOf,
  wallState,
} from "@/stores/chats";
import { ownProfile, patchOwnProfile } from "@/stores/profile";
import { prefetchWindow } from "./Conversation";
import { NarrowLayout } from "./NarrowLayout";
import { OpenPane } from "./OpenPane";
import { closeChat, forgetChat, showChat, showIdeabox, showSaved, showWall } from "./opening";
import { endRoarWithChat } from "./roar";
import {
  type Section,
  useLeftChat,
  useLinkedPost,
  useRouteChat,
  useSavedChat,
  useSectionChat,
} from "./routes";
import { StartingPage } from "./StartingPage";
import { kindOf, withoutSections } from "./titles";
import { followViewing } from "./viewing";
import { WideLayout } from "./WideLayout";

interface ChatPageProps {
  savedMode?: boolean;
  wallMode?: boolean;
}

/** The main screen: /chat, and with their flags /saved and /wall, which share its instance. */
export function ChatPage({ savedMode = false, wallMode = false }: ChatPageProps) {
  const navigate = useNavigate();
  // Selecting the id alone keeps other changes of the profile from redrawing the page.
  const userId = useStore(ownProfile, (profile) => profile?.id);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only at the start: signing out leaves the page anyway
  useEffect(() => {
    if (!hasAccessToken()) void navigate("/auth", { replace: true });
  }, []);
  useEffect(prefetchWindow, []);
  // Called above the early returns, since hooks must run in the same order on every render.
  const isBack = useLeftChat();

  // right after signing in the user's own record is still loading
  if (!userId) return <StartingPage />;
  // Nothing is drawn until this is settled, so the list doesn't show up first when one comes back
  // to a chat.
  if (!isBack) return null;
  return <OwnChats userId={userId} section={wallMode ? "wall" : savedMode ? "saved" : "chat"} />;
}

function leave(): void {
  signOut().catch((error) => appLog.error(`Ошибка при выходе ${describeLogValue(error)}`));
}

function OwnChats({ userId, section }: { userId: string; section: Section }) {
  const isNarrow = useNarrowScreen();
  const hasOpenChat = useStore(openChat, (open) => open !== null);
  // Just an explicit null asks for the terms. While the profile or the field is undefined, nothing
  // is known yet and the gate stays away.
  const mustAcceptTerms = useStore(ownProfile, (profile) => profile?.terms_accepted_at === null);

  useSavedChat(section);
  useLinkedPost(section);
  useSectionChat(section, isNarrow);
  useRouteChat(section, useStore(isFirstLoadOver));
  useEffect(followViewing, []);
  useEffect(endRoarWithChat, []);
  useBackToList(section);
  useKeptRoute(section, userId);

  const list = <OwnChatList userId={userId} isNarrow={isNarrow} />;
  return (
    <div className="h-full">
      {isNarrow ? (
        <NarrowLayout section={section} list={list} />
      ) : (
        <WideLayout list={list} pane={<OpenPane />} hasOpenChat={hasOpenChat} />
      )}
      {mustAcceptTerms ? <TermsGate onAccepted={patchOwnProfile} onLogout={leave} /> : <EmailPromptSheet />}
    </div>
  );
}

/** On /chat the back action closes the open chat; elsewhere it goes back in the history. */
function useBackToList(section: Section): void {
  // Outside /chat no listener is attached, so the event passes untouched. With no chat open it
  // isn't prevented either, and whoever raised it learns that the back action is still free.
  useEffect(() => {
    if (section !== "chat") return;
    return on("velk:back", (_, event) => {
      if (!openChat.get()) return;
      event.preventDefault();
      closeChat();
    });
  }, [section]);
}

/** After a live update the same chat opens again. */
function useKeptRoute(section: Section, userId: string): void {
  useEffect(() => {
    // The callback reads the stores when it is called, so it gives the chat open at that moment
    // without being registered again for each change. It gives null where there is no chat to
    // return to.
    setOtaRouteState(() => {
      const open = openChat.get();
      if (section !== "chat" || !open) return null;
      // A chat that hasn't reached the list has no record here; its title and kind then have to
      // come from what `open` carries.
      const chat = recordOf(open.id, chatList.get(), savedChat.get());
      const title = translate(titleOf(chat, userId, open.title));
      return { chatId: open.id, kind: kindOf(open, chat, wallState.get()), title };
    });
    return () => setOtaRouteState(null);
  }, [section, userId]);
}

/**
 * The picture is that of the first bot among the participants. Without participants or a bot it is
 * undefined, and a missing unread count becomes 0.
 */
const ideaboxOf = ({ id, unread_count, participants }: Chat) => ({
  id,
  unread: unread_count ?? 0,
  avatar_url: participants?.find(({ is_bot }) => is_bot)?.avatar_url,
});

interface OwnChatListProps {
  userId: string;
  isNarrow: boolean;
}

/**
 * A component of its own: each message changes the list, but not the page around it. Deferred, so that the open chat
 * draws the message first.
 */
function OwnChatList(props: OwnChatListProps) {
  const newest = useStore(drawnChats);
  // On a new message the urgent render still gets the old array, so the memoized `ListedChats` is
  // skipped, and a later render brings the new one. When the first 40 chats arrive, the deferred
  // value is still empty and the 40 are passed on directly.
  const drawn = useDeferredValue(newest);
  // not for the first list, which people wait for
  return <ListedChats {...props} records={drawn.length > 0 ? drawn : newest} />;
}

const ListedChats = memo(function ListedChats({
  userId,
  isNarrow,
  records,
}: OwnChatListProps & { records: readonly Chat[] }) {
  const navigate = useNavigate();
  const chats = useMemo(() => withoutSections(records), [records]);
  const savedChatId = useStore(savedChat, (saved) => saved?.id ?? null);
  const username = useStore(ownProfile, (profile) => profile?.username);
  const ideaboxChat = records.find(({ kind }) => kind === "ideabox");
  // Keeps the same object while the record is the same, so `ChatList` doesn't get a new prop on
  // each render.
  const ideabox = useMemo(() => (ideaboxChat ? ideaboxOf(ideaboxChat) : null), [ideaboxChat]);
  const wallNew = useStore(wallState, (wall) => wall?.new_count ?? 0);

  // Until the saved chat is known `savedChatId` is null, which equals no id, and the choice goes
  // to `showChat`.
  const select = (id: string, title?: string, kind?: ChatKind) => {
    // on narrow screens the saved chat has a section of its own
    if (isNarrow && id === savedChatId) void navigate("/saved");
    else showChat(id, title, kind);
  };
  const props: ChatListProps = {
    userId,
    chats,
    onSelectChat: select,
    onOpenProfile: () => void navigate("/profile"),
    onChatDeleted: forgetChat,
    onChatCreated: () => void refreshChats(),
    ideabox,
    onOpenIdeabox: showIdeabox,
  };
  // The narrow list gets the user name and pulling to refresh. The wide one gets the entries for
  // the saved chat and the Wall, which are sections of their own on narrow screens.
  if (isNarrow) return <ChatList {...props} username={username} onRefresh={refreshChats} />;
  return (
    <ChatList
      {...props}
      savedChatId={savedChatId}
      onOpenSaved={showSaved}
      onOpenWall={showWall}
      wallNew={wallNew}
    />
  );
});
