import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import { listen } from "@/platform/cleanup";
import { inOwnTask } from "@/platform/own-task";
import { ChatRow } from "./ChatRow";
import { useDrawnRows } from "./drawn-rows";
import type { ChosenChats } from "./drift";
import { rowButtonId, useList } from "./list-state";
import { ignorePassingRows } from "./resting-mouse";
import { arrangeRows } from "./row-places";

/** Where the list stood when it was last shown. */
let keptOffset = 0;

function useKeptOffset(rows: RefObject<HTMLElement | null>, hasRows: boolean): void {
  const isRestored = useRef(false);
  useLayoutEffect(() => {
    const area = rows.current?.parentElement;
    if (!area || !hasRows) return;
    if (!isRestored.current && keptOffset > 0) area.scrollTop = keptOffset;
    isRestored.current = true;
    const keep = () => {
      keptOffset = area.scrollTop;
    };
    return listen(area, "scroll", keep, { passive: true });
  }, [rows, hasRows]);
}

interface ChatRowsProps extends ChosenChats {
  isEditing: boolean;
  pets: ReadonlySet<string>;
  today: string;
}

/** The chats' rows, directly inside the scroll area. A part of its own: scrolling draws nothing else anew. */
export function ChatRows({ chats, choice, isEditing, pets, today }: ChatRowsProps) {
  const list = useList();
  const rows = useRef<HTMLUListElement>(null);
  useKeptOffset(rows, chats.length > 0);
  const drawn = useDrawnRows(rows, { chats, choice }, keptOffset);
  const shown = chats.slice(drawn.from, drawn.to);
  // React would take out and put back every row that a risen one passes: it gets them in an order that never changes
  const steady = shown.toSorted((a, b) => (a.id < b.id ? -1 : 1));
  useLayoutEffect(() => {
    if (rows.current)
      arrangeRows(
        rows.current,
        shown.map(({ id }) => id),
      );
  });

  // the frame that shows changed rows would take twice as long if it had to lay them out as well
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each change
  useLayoutEffect(() => inOwnTask(() => void rows.current?.offsetHeight), [chats]);

  useEffect(() => ignorePassingRows(rows.current!), []);

  // the Tab key must find one row, whatever was filtered or scrolled away
  useLayoutEffect(() => {
    const stop = list.tabStop.get();
    if (stop && document.getElementById(rowButtonId(stop))) return;
    const first = rows.current?.parentElement?.querySelector(`[id^="${rowButtonId("")}"]`);
    list.tabStop.set(first ? first.id.slice(rowButtonId("").length) : null);
  });

  return (
    <ul
      ref={rows}
      // large text needs more: three lines, on wide screens two
      className="[overflow-anchor:none] [--row:max(var(--spacing)*19,4.25rem)] wide:[--row:max(var(--spacing)*15,3rem)]"
      style={{
        height: `calc(var(--row) * ${chats.length})`,
        paddingTop: `calc(var(--row) * ${drawn.from})`,
      }}
    >
      {steady.map((chat) => (
        <ChatRow key={chat.id} chat={chat} isEditing={isEditing} hasPet={pets.has(chat.id)} today={today} />
      ))}
    </ul>
  );
}
