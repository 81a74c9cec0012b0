/*
 * Connects the Wall's feed on the screen with its desk: while active it lets the desk receive
 * shared content, catches dropped files and shows the sheet when the desk's `isSheetOpen` says so.
 * It draws no text field of its own.
 */
import { useEffect, useRef } from "react";
import { lazySheet } from "@/platform/lazy";
import { useStore } from "@/platform/store";
import { wallState } from "@/stores/chats";
import type { ChannelComposerProps } from "./ChannelComposer";
import type { PostDesk } from "./PostDesk";
import { PostDropZone } from "./PostDropZone";

/**
 * The sheet's code is loaded through a dynamic import, apart from this component.
 */
const WallSheet = lazySheet<{ desk: PostDesk; onClose: () => void }>(() => import("./WallSheet"));

/** Takes what people want to post on the Wall, and opens the sheet in which they write it. */
export function WallComposer({
  desk,
  showEnd,
  isActive,
}: Pick<ChannelComposerProps, "desk" | "showEnd" | "isActive">) {
  // `attend` returns its own cleanup, which React runs when the feed becomes inactive. A new
  // `showEnd` function also restarts it, so callers should pass a stable one.
  useEffect(() => (isActive ? desk.attend(showEnd) : undefined), [desk, isActive, showEnd]);
  const isOpen = useStore(desk.isSheetOpen);
  // While the Wall's state is null, or under a ban, no files are taken.
  const mayPost = useStore(wallState, (wall) => wall !== null && !wall.ban);
  const isPoll = useStore(desk.written, ({ options }) => options !== null);
  // A hidden element that only gives the drop zone a place in the page to start from.
  const place = useRef<HTMLSpanElement>(null);
  return (
    <>
      <span ref={place} hidden />
      {mayPost && !isPoll && <PostDropZone composer={place} desk={desk} />}
      {isOpen && isActive && <WallSheet desk={desk} onClose={() => desk.isSheetOpen.set(false)} />}
    </>
  );
}
