/*
 * Shows a note inside its message: a muted preview until it is played, then the shared player's
 * element in the same triangle. The note's identity ties the message to the player's state, whose
 * mode says whether the picture is here, enlarged here, or in the floating window. While the note
 * is current, the message reports whether it can be seen, and the player moves the picture
 * accordingly. Taps start, enlarge or pause the note, except just after a seek along the rim.
 */
import { type KeyboardEvent, type MouseEvent, type SyntheticEvent, useEffect, useState } from "react";
import { classes, SkeletonLoader } from "@/components/kit";
import { innerTriangle, RIM_PX, TriangleFrame, triangleClip } from "@/components/media/triangle";
import { after } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { useT } from "@/platform/i18n";
import { useSignedMediaState, useWhileNear, withMediaUrl } from "@/server/media";
import { middleOf, PlaySign, TimePill } from "./marks";
import {
  enlargeVideoNote,
  followVideoNote,
  formatNoteTime,
  reportVideoNoteVisible,
  startVideoNote,
  toggleVideoNote,
} from "./player";
import { RimProgress, useRimSeek } from "./RimProgress";
import { useNoteSize } from "./sizes";
import { useVideoNoteSelector, type VideoNote } from "./state";
import { useNoteVideoHost } from "./useNoteVideoHost";

const FIRST_FRAME_SECONDS = 0.05;
/**
 * How long the skeleton may wait for a first frame.
 */
const PATIENCE_MS = 2500;
/** With a smaller part of it on screen, the note goes on playing in the floating window. */
const VISIBLE_SHARE = 0.05;

/** While the note is the current one: says whether its message is on screen. */
function useVisibilityReport(box: HTMLElement | null, id: string, isCurrent: boolean): void {
  useEffect(() => {
    if (!isCurrent || !box) return;
    // Without an observer the message counts as visible for as long as it is mounted.
    if (typeof IntersectionObserver === "undefined") {
      reportVideoNoteVisible(id, true);
      return () => reportVideoNoteVisible(id, false);
    }
    // Agrees with startVideoNote, which takes the note as visible, so a change of `inert` before
    // the observer's first answer doesn't send it to the floating window.
    let isInView = true;
    const report = () => reportVideoNoteVisible(id, isInView && !box.closest("[inert]"));
    const observer = new IntersectionObserver(
      (entries) => {
        // Entries queue up in order; only the last one tells the present state.
        isInView = entries.at(-1)?.isIntersecting ?? false;
        report();
      },
      { threshold: VISIBLE_SHARE },
    );
    observer.observe(box);
    // a chat kept in the background has the same place on the page: only `inert` tells that it is hidden
    const covers = new MutationObserver(report);
    covers.observe(document.body, { subtree: true, attributeFilter: ["inert"] });
    // When the message unmounts, this last report moves the note to the floating window. If
    // another note is current by then, the player ignores it because the id differs.
    return () => {
      observer.disconnect();
      covers.disconnect();
      reportVideoNoteVisible(id, false);
    };
  }, [box, id, isCurrent]);
}

/**
 * A poster counts as a picture from the start. Otherwise the first frame, a failed load or the
 * time limit ends the skeleton, whichever comes first.
 */
function useFrameReady(hasPoster: boolean) {
  const [isReady, setReady] = useState(hasPoster);
  useEffect(() => after(PATIENCE_MS, () => setReady(true)), []);
  return { isReady, markReady: () => setReady(true) };
}

interface VideoNoteMessageProps extends Pick<VideoNote, "chatId" | "sender" | "at"> {
  /** Must stay the same when the message gets its id from the server: pass the row's key. */
  id?: string;
  /** The media reference. */
  url: string;
  /**
   * Stands in for the duration until the player knows it, and is what the clock shows while the
   * note isn't current.
   */
  seconds: number;
  own?: boolean;
  mirror?: boolean;
  /** The triangle points down. */
  flip?: boolean;
  /** An address that can be shown as it is, not a media reference. */
  poster?: string | null;
}

/** A video note in a message or post. */
export function VideoNoteMessage(props: VideoNoteMessageProps) {
  const { id, url, seconds, mirror = false, flip = false, poster, chatId, sender, at } = props;
  const t = useT();
  // An empty id falls back to the reference too. Since the player finds the note by this value, a
  // change in mid-play would cut the message off from it.
  const identity = id || url;
  // Null when another note, or none, is current.
  const mode = useVideoNoteSelector((state) => (state.note?.id === identity ? state.mode : null));
  const isPlaying = useVideoNoteSelector((state) => state.note?.id === identity && state.playing);
  const duration =
    useVideoNoteSelector((state) => (state.note?.id === identity ? state.duration : 0)) || seconds;
  const isCurrent = mode !== null;
  const isBig = mode === "big";

  // State and not a ref: the hooks that take the box must run again once it is there.
  const [box, setBox] = useState<HTMLDivElement | null>(null);
  const [attachNear, isNear] = useWhileNear();
  // No address is asked for until the message comes near the screen.
  const preview = useSignedMediaState(isNear ? url : null);
  const { isReady, markReady } = useFrameReady(Boolean(poster));
  const size = useNoteSize(box, isBig);
  const rim = useRimSeek(isBig, size, flip, duration);
  const clip = triangleClip(innerTriangle(size, RIM_PX, flip).size, flip);
  const host = useNoteVideoHost(mode === "inline" || isBig, { fit: "cover", clip });
  useVisibilityReport(box, identity, isCurrent);
  useEffect(() => {
    if (isBig && box) raise("velk:reveal", box);
  }, [isBig, box]);
  // When an upload finishes, the reference changes under the same identity. The player takes over
  // the reference alone, so the playing address stays and nothing restarts.
  useEffect(() => {
    if (isCurrent) followVideoNote(identity, url);
  }, [isCurrent, identity, url]);

  // The first tap starts the note enlarged. After a trip to the floating window and back it is
  // inline, and a tap enlarges it again; in the other modes a tap pauses or resumes.
  const tap = (event: MouseEvent | KeyboardEvent) => {
    event.stopPropagation();
    if (rim.hasJustSought(event)) return;
    if (mode === "inline") enlargeVideoNote();
    else if (isCurrent) toggleVideoNote();
    else {
      // The player gets both the playable address and the reference, from which it can renew the
      // address when loading fails.
      withMediaUrl(url, (src) =>
        startVideoNote({
          id: identity,
          src,
          raw: url,
          poster: poster ?? undefined,
          mirror,
          flip,
          seconds,
          chatId,
          sender,
          at,
        }),
      );
    }
  };
  const showFirstFrame = ({ currentTarget: video }: SyntheticEvent<HTMLVideoElement>) => {
    markReady();
    // A small seek makes the browser paint a frame where only metadata was loaded. Both load
    // events lead here, and the check keeps the second from seeking again.
    if (!(video.currentTime > 0)) video.currentTime = FIRST_FRAME_SECONDS;
  };

  return (
    <div ref={setBox} {...rim.handlers} className={classes("relative w-fit", isBig && "touch-none")}>
      <TriangleFrame size={size} flip={flip} onClick={tap} label={t("Видео-сообщение")}>
        <div ref={attachNear} className="absolute inset-0">
          {!isReady && <SkeletonLoader className="absolute inset-0" />}
          {preview.url && (
            <video
              src={preview.url}
              poster={poster ?? undefined}
              muted
              playsInline
              preload="metadata"
              tabIndex={-1}
              onLoadedMetadata={showFirstFrame}
              onLoadedData={showFirstFrame}
              onSeeked={markReady}
              onError={async () => {
                // If no new address can be had, the skeleton goes, so the note can still be tapped
                // to play.
                if (!(await preview.recover())) markReady();
              }}
              className={classes(
                "absolute inset-0 size-full object-cover transition-opacity duration-300",
                mirror && "-scale-x-100",
                (!isReady || isCurrent) && "opacity-0",
              )}
            />
          )}
          <div ref={host} className={classes("absolute inset-0", mode === "float" && "hidden")} />
          {mode === "float" && (
            <span className="absolute inset-0 bg-black/50 text-white">
              <span
                className={classes(
                  "absolute left-1/2 w-24 -translate-1/2 text-center text-small font-medium",
                  middleOf(flip),
                )}
              >
                {t("Играет в виджете")}
              </span>
            </span>
          )}
          {!isPlaying && isReady && mode !== "float" && <PlaySign size={44} flip={flip} />}
          <NoteClock id={identity} seconds={seconds} flip={flip} />
        </div>
      </TriangleFrame>
      {isBig && (
        <RimProgress
          size={size}
          flip={flip}
          duration={duration}
          sought={rim.sought}
          isSeeking={rim.isSeeking}
        />
      )}
    </div>
  );
}

/** A component of its own, since only the time changes with every second. */
function NoteClock({ id, seconds, flip }: { id: string; seconds: number; flip: boolean }) {
  // Selects the finished text, which stays the same between the several time updates of one
  // second.
  const text = useVideoNoteSelector((state) => formatNoteTime(state.note?.id === id ? state.time : seconds));
  return <TimePill text={text} flip={flip} />;
}
