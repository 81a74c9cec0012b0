/*
 * Lays the open chat over the list and keeps some recent windows mounted but hidden, so that they
 * come back as they were. The `openChat` store says what should be shown; `PaneMotion` receives
 * the elements of the list, the dimming layer and the panes, is told of each change, and reports
 * through its `stage` when the movement is settled or which chat is closing. Rendering combines
 * both into the set of panes and their visibility. Where animation is off, CSS classes on the
 * layers take its place.
 */
import { type ReactNode, useCallback, useLayoutEffect, useRef, useState, useSyncExternalStore } from "react";
import { classes } from "@/components/kit";
import { keepNavRoom, WITHOUT_NAV } from "@/platform/edges";
import { on } from "@/platform/events";
import { useStore } from "@/platform/store";
import { chatList, isFeed, openChat, recordOf, savedChat, wallState } from "@/stores/chats";
import { Conversation } from "./Conversation";
import { useEdgeSwipe } from "./edge-swipe";
import { useKeptPanes } from "./kept-panes";
import { closeChat } from "./opening";
import { type PaneMotion, paneAnimation } from "./PaneMotion";
import { kindOf } from "./titles";

const subscribeToAnimation = (listener: () => void) => on("velk:navanim", listener);

interface ChatSectionProps {
  motion: PaneMotion;
  list: ReactNode;
}

/** The list, and over it the open chat with the windows of the last ones. */
export function ChatSection({ motion, list }: ChatSectionProps) {
  const records = useStore(chatList);
  const wall = useStore(wallState);
  const open = useStore(openChat);
  const { isSettled, closingId } = useStore(motion.stage);
  // Drawn again when the setting changes, since the dimming layer and the classes below depend on
  // it.
  const animation = useSyncExternalStore(subscribeToAnimation, paneAnimation);

  const openId = open?.id ?? null;
  const saved = useStore(savedChat);
  const isFeedOpen = open !== null && isFeed(kindOf(open, recordOf(open.id, records, saved), wall));
  // Feeds aren't offered for keeping: null is passed while one is open, and its pane is added
  // below just for as long as it is shown.
  const kept = useKeptPanes(isFeedOpen ? null : openId, records, closingId);

  /** The last open chat: its pane stays mounted while it slides away. */
  const [last, setLast] = useState(open);
  // Set during render, so React repeats the render before anything is painted. This pane keeps its
  // title and kind while closing; the other kept panes get just their id.
  if (open && open !== last) setLast(open);
  // While a chat closes `openId` is already null, and `closingId` keeps its pane visible.
  const shownId = openId ?? closingId;
  // sorted, since a moved element loses its scroll positions
  const paneIds = [...kept].sort();
  if (shownId && !kept.includes(shownId)) paneIds.push(shownId);

  // Runs before the paint and after the refs of the panes are attached, so `motion` already holds
  // the element of a chat that has just opened.
  useLayoutEffect(() => motion.follow(openId, kept), [motion, openId, kept]);
  useMovedFocus(openId, motion);
  // Held in state and not in a ref: the swipe hook has to run again once the element exists.
  const [section, setSection] = useState<HTMLElement | null>(null);
  useEdgeSwipe(section, motion, closeChat);

  const isPlain = !animation;
  return (
    <div ref={setSection} className="absolute inset-0">
      <ListLayer
        motion={motion}
        isCovered={openId !== null}
        className={classes(
          openId !== null && (isSettled || isPlain) && "invisible",
          isPlain && openId === null && last && "route-transition screen-pop",
        )}
      >
        {list}
      </ListLayer>
      {animation && (
        <div
          ref={(element) => {
            motion.dim = element;
          }}
          className="pointer-events-none absolute inset-0 z-20 bg-black opacity-0"
        />
      )}
      {paneIds.map((id) => (
        <Pane
          key={id}
          id={id}
          motion={motion}
          isOpen={id === openId}
          className={classes(
            id !== shownId && "invisible",
            isPlain && id === openId && "route-transition screen-push",
          )}
        >
          <Conversation
            open={id === last?.id ? last : { id }}
            chat={recordOf(id, records, saved)}
            isActive={id === openId}
            onBack={closeChat}
          />
        </Pane>
      ))}
    </div>
  );
}

interface LayerProps {
  motion: PaneMotion;
  className: string;
  children: ReactNode;
}

function ListLayer({ motion, isCovered, className, children }: LayerProps & { isCovered: boolean }) {
  const [layer, setLayer] = useState<HTMLElement | null>(null);
  // The returned function serves as the effect's cleanup, so the layer is given up when it changes
  // or goes away.
  useLayoutEffect(() => motion.holdBehind(layer), [motion, layer]);
  useLayoutEffect(() => (layer ? keepNavRoom(layer) : undefined), [layer]);
  return (
    <div
      ref={setLayer}
      inert={isCovered}
      className={classes("absolute inset-0 z-0 bg-background", className)}
    >
      {children}
    </div>
  );
}

function Pane({ id, motion, isOpen, className, children }: LayerProps & { id: string; isOpen: boolean }) {
  // Must stay the same function between renders; React would otherwise detach and attach the pane
  // on each of them, even during a movement.
  const hold = useCallback((element: HTMLElement | null) => motion.holdPane(id, element), [motion, id]);
  return (
    <div
      ref={hold}
      tabIndex={-1}
      inert={!isOpen}
      // a chat has no navigation bar below, even while the list's is still there
      style={WITHOUT_NAV}
      className={classes("absolute inset-0 z-30 bg-chat-canvas", className)}
    >
      {children}
    </div>
  );
}

/** The focus goes into the chat that opens, and back to what opened it. */
function useMovedFocus(openId: string | null, motion: PaneMotion): void {
  const opener = useRef<HTMLElement | null>(null);
  useLayoutEffect(() => {
    if (openId === null) {
      opener.current?.focus({ preventScroll: true });
      opener.current = null;
      return;
    }
    const focused = document.activeElement;
    // Remembers the focused element just when it lies behind the panes. On a switch from one chat
    // to another the focus is inside a pane, so the opener from the list is kept.
    if (motion.isBehind(focused)) opener.current = focused as HTMLElement;
    const pane = motion.paneOf(openId);
    // A field in the pane that already took the focus keeps it. `preventScroll` matters because
    // the pane may still be outside the screen, and the browser would scroll it into view.
    if (!pane?.contains(focused)) pane?.focus({ preventScroll: true });
  }, [openId, motion]);
}
