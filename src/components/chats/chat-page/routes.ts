import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { afterPaint } from "@/platform/after-paint";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ChatKind } from "@/server/api/records";
import {
  chatList,
  loadSavedChat,
  type OpenChat,
  openChat,
  recordOf,
  refreshChats,
  savedChat,
  wallState,
} from "@/stores/chats";
import { linkWallPost, takeLinkedPost } from "@/stores/feeds";
import { showChat, showSaved, showWall } from "./opening";

/** The three routes that share the page. */
export type Section = "chat" | "saved" | "wall";
const isChatPagePath = (path: string): boolean => ["/chat", "/saved", "/wall"].includes(path);

/** The chat that a navigation asks for; the state may come from an older client or another page. */
export function readRouteChat(state: unknown): { chatId: string; title?: string; kind?: ChatKind } | null {
  if (typeof state !== "object" || state === null || !("chatId" in state) || !state.chatId) return null;
  const { chatId, title, kind } = state as Record<string, unknown>;
  return {
    chatId: String(chatId),
    ...(typeof title === "string" && { title }),
    ...(typeof kind === "string" && { kind: kind as ChatKind }),
  };
}

/** The chat that was open when a link led away from the page, with the key of its history entry. */
let left: { key: string; open: OpenChat } | null = null;

/** The chat may have been deleted meanwhile, or belong to an account signed out since. */
const isStillThere = (id: string): boolean =>
  recordOf(id, chatList.get(), savedChat.get()) !== undefined || wallState.get()?.id === id;

/** Opens that chat again when one goes back to its history entry. False until it is open. */
export function useLeftChat(): boolean {
  const { key } = useLocation();
  const entry = useRef(key);
  const [isBack, setBack] = useState(left?.key !== key);
  useLayoutEffect(() => {
    entry.current = key;
  }, [key]);
  useLayoutEffect(() => {
    if (left?.key === entry.current && isStillThere(left.open.id)) openChat.set(left.open);
    setBack(true);
  }, []);
  useEffect(
    () => () => {
      // still on the chat page: it is only built anew, as after a change of language, and the chat stays open
      if (isChatPagePath(location.pathname)) return;
      const open = openChat.get();
      left = open && { key: entry.current, open };
      openChat.set(null);
    },
    [],
  );
  return isBack;
}

/** Opens the chat named in a navigation. The one that the page opened with waits for the chat list. */
export function useRouteChat(section: Section, isLoaded: boolean): void {
  const { pathname, search, state, key } = useLocation();
  const navigate = useNavigate();
  const [firstKey] = useState(key);
  const isFirst = key === firstKey;

  const open = useEffectEvent(() => {
    const wanted = readRouteChat(state);
    if (!wanted) return;
    // used once: going back to this entry later mustn't open the chat again
    void navigate(pathname + search, { replace: true, state: null });
    const picked = isFirst ? openChat.get() : null;
    // another chat was opened meanwhile: the linked post is dropped, or the next feed would look for it
    if (picked && picked.id !== wanted.chatId) takeLinkedPost();
    if (section !== "chat" || picked) return;
    showChat(wanted.chatId, wanted.title, wanted.kind);
    if (!isFirst) void refreshChats();
  });
  const isDue = isLoaded || !isFirst;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each navigation counts, also one to the same place
  useEffect(() => {
    if (isDue) open();
  }, [isDue, key]);
}

/** Loads the saved chat on every route, but shows a failure only on its own. */
export function useSavedChat(section: Section): void {
  const isShown = section === "saved";
  useEffect(
    () =>
      afterPaint(() => {
        loadSavedChat().catch(() => {
          if (isShown && !savedChat.get()) toast.error(translate("Не удалось открыть Избранное"));
        });
      }),
    [isShown],
  );
}

/** An address like /wall?post=… leads to that post. */
export function useLinkedPost(section: Section): void {
  const { pathname, search } = useLocation();
  const navigate = useNavigate();
  useEffect(() => {
    const post = section === "wall" && new URLSearchParams(search).get("post");
    if (!post) return;
    linkWallPost(post);
    // used once: going back to this entry later mustn't jump to the post again
    void navigate(pathname, { replace: true });
  }, [section, pathname, search, navigate]);
}

/** What may stay open when the section changes, and what a section opens beside the list. */
export function useSectionChat(section: Section, isNarrow: boolean): void {
  const { key } = useLocation();
  const shown = useRef(section);

  useEffect(() => {
    const isEntered = section !== shown.current;
    shown.current = section;
    const kind = openChat.get()?.kind;
    const isLeft = isNarrow
      ? section !== "chat"
      : isEntered && section === "chat" && (kind === "wall" || kind === "saved");
    if (isLeft) openChat.set(null);
  }, [section, isNarrow]);

  // Once for each visit, as soon as the record is loaded, unless the user has opened another chat meanwhile.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each visit has its own key
  useEffect(() => {
    if (isNarrow || section === "chat") return;
    const [record, show] = section === "wall" ? [wallState, showWall] : [savedChat, showSaved];
    const before = openChat.get();
    let stop = () => {};
    const openOnce = () => {
      if (!record.get()) return;
      stop();
      if (openChat.get() === before) show();
    };
    stop = record.subscribe(openOnce);
    openOnce();
    return () => stop();
  }, [section, isNarrow, key]);
}
