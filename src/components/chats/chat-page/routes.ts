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

/** What was open when somebody followed a link out of the page, by the history entry that they left. */
let left: { key: string; open: OpenChat } | null = null;

/** A chat may be deleted meanwhile, or belong to whoever was signed in before. */
const isStillThere = (id: string): boolean =>
  recordOf(id, chatList.get(), savedChat.get()) !== undefined || wallState.get()?.id === id;

/** Whoever goes back from a screen that a chat led to stands in that chat again. False until it is open. */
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
      // a change of language builds the page anew: the chat stays open
      if (isChatPagePath(location.pathname)) return;
      const open = openChat.get();
      left = open && { key: entry.current, open };
      openChat.set(null);
    },
    [],
  );
  return isBack;
}

/** Opens the chat that a navigation brought: one from before the page stood when the list is there, else at once. */
export function useRouteChat(section: Section, isLoaded: boolean): void {
  const { pathname, search, state, key } = useLocation();
  const navigate = useNavigate();
  const [firstKey] = useState(key);
  const isFirst = key === firstKey;

  const open = useEffectEvent(() => {
    const wanted = readRouteChat(state);
    if (!wanted) return;
    // used once: whoever comes back to this entry later doesn't want the chat again
    void navigate(pathname + search, { replace: true, state: null });
    const picked = isFirst ? openChat.get() : null;
    // nobody looks for the link's post any more, least of all in the next feed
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

/** The saved chat is loaded on every route; only its own says when that fails. */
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
    // once: whoever comes back to this entry later reads on where they were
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

  // Once a visit, as soon as the record is there, and not over what was picked meanwhile.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another visit has another key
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
