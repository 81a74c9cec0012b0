/*
 * The bar in which a channel's posts are written, recorded and published. The draft lives in the
 * desk's `written` store: this component and its parts read it there and change it through the
 * desk, so the field, tray and poll editor agree. Recording belongs to one `Filming` object per
 * mount, and while it runs, the field and the attachment and sound buttons are disabled. The feed
 * may stay mounted while hidden, so the desk, the recorder and the window's edge are attended only
 * while `isActive`.
 */
import { Bell, Paperclip, X } from "lucide-react";
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import { classes, IconButton, MaskIcon, restAtFirst, useAutoGrowTextarea } from "@/components/kit";
import { pastedFiles, windowAround } from "@/components/media/tray";
import { SoundPicker } from "@/components/stickers/sounds";
import { coverWindow, standing } from "@/platform/edges";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useNarrowScreen } from "@/platform/viewport";
import { publisher, type Written } from "@/stores/feeds";
import { useSoftStyle } from "@/stores/theme";
import { AttachMenu } from "./AttachMenu";
import { Filming } from "./Filming";
import { FilmButtons, FilmRow } from "./FilmRow";
import { PollEditor } from "./PollEditor";
import type { PostDesk } from "./PostDesk";
import { PostDropZone } from "./PostDropZone";
import { PostTray } from "./PostTray";

/**
 * The limit handed to `useAutoGrowTextarea` for the height of the field.
 */
const HIGHEST_PX = 160;

export interface ChannelComposerProps {
  desk: PostDesk;
  /** Brings the feed's newest post into view. */
  showEnd: () => void;
  /** False while the feed is kept mounted but hidden. */
  isActive: boolean;
  /** Shown above the composer. */
  children?: ReactNode;
}

/**
 * Gives the key to translate, not the final text. A poll comes before files: with options set, the
 * field holds its question.
 */
const placeholderFor = ({ options, files }: Written): string => {
  if (options) return "Вопрос";
  return files.length > 0 ? "Подпись…" : "Написать в канал…";
};

/** Tells the feed how much of it a floating composer covers, as "--compose-h" of their window. */
function useRoomOver(box: RefObject<HTMLElement | null>, isFloating: boolean): void {
  // Does nothing for a composer that takes its own place in the layout, as it covers no posts. A
  // layout effect sets the height before the browser paints, so the feed isn't first seen with the
  // wrong room below it.
  useLayoutEffect(() => {
    const composer = box.current;
    if (!isFloating || !composer) return;
    const screen = windowAround(composer);
    const measure = () => coverWindow(screen, composer.offsetHeight);
    // Watches the border box because `offsetHeight` includes the padding, and the bottom padding
    // follows the window's insets. Watching the content alone would miss such a change.
    const observer = new ResizeObserver(measure);
    observer.observe(composer, { box: "border-box" });
    // The observer reports only later, so the first height is taken by hand.
    measure();
    return () => {
      // The observer stops first; a late report would otherwise set the height again after it was
      // cleared.
      observer.disconnect();
      coverWindow(screen, null);
    };
  }, [box, isFloating]);
}

/** Below a channel's posts, for those who publish there. */
export function ChannelComposer({ desk, showEnd, isActive, children }: ChannelComposerProps) {
  // The initializer runs once, so a recording survives re-renders. Its callback holds the desk of
  // the first render, which means that another desk needs a composer mounted anew.
  const [filming] = useState(
    () =>
      new Filming((recording, isHeld) => {
        // Asked for before publishing, so that the wish to see the end is already known when the
        // new post appears.
        desk.showEndSoon();
        publisher.publishRecording(desk.feed, recording, isHeld);
      }),
  );
  // `attend` returns its own clean-up, which runs when the feed is hidden. A `showEnd` that is a
  // new function on each render would detach and attach again each time, so callers should keep it
  // stable.
  useEffect(() => (isActive ? desk.attend(showEnd) : undefined), [desk, isActive, showEnd]);
  useEffect(() => (isActive ? filming.attend() : undefined), [filming, isActive]);

  const isNarrow = useNarrowScreen();
  // The hook stands first on purpose: behind `isNarrow &&` it would be skipped on wide screens,
  // and the order of hooks must not change between renders.
  const isSoft = useSoftStyle() && isNarrow;
  const written = useStore(desk.written);
  const isRecording = useStore(filming.recorder.state, ({ recording }) => recording);
  const [isChoosingSound, setChoosingSound] = useState(false);
  const box = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLTextAreaElement>(null);
  const placeholder = translate(placeholderFor(written));
  // a long placeholder may need several lines, too
  useAutoGrowTextarea(field, written.text || placeholder, HIGHEST_PX);

  useRoomOver(box, isSoft);
  // Tells the window's edge which element stands there, for as long as this feed is the one shown.
  useLayoutEffect(() => (isActive ? standing.bar(box.current) : undefined), [isActive]);

  const { text, files, sound, options } = written;
  // Decides between the publish button and the film buttons. Spaces alone don't count as text, but
  // a chosen sound does, and so does a poll with its options still blank.
  const isWritten = Boolean(text.trim()) || files.length > 0 || sound !== null || options !== null;
  return (
    <div
      ref={box}
      className={classes(
        "kb-lift z-10 px-3 pb-[calc(max(var(--mint-nav-space,0px),var(--kb-sab,0px))+0.5rem)]",
        isSoft
          ? "absolute inset-x-0 bottom-0"
          : "relative shrink-0 border-t border-border bg-background pt-2 wide:px-6 wide:py-4",
      )}
    >
      <div className="mx-auto max-w-160 pb-2 empty:hidden">{children}</div>
      <div
        className={classes(
          "mx-auto max-w-160 rounded-[26px] p-1.5",
          isSoft ? "bar lift-2" : "border border-border bg-surface-1",
        )}
      >
        {sound && (
          <p className="flex items-center gap-2 pl-3 text-small">
            <span className="min-w-0 flex-1 truncate">
              {translate("Звук пуша:")} <b className="font-semibold">{sound.name}</b>
            </span>
            <IconButton
              label={translate("Убрать {name}", { name: sound.name })}
              className="size-8"
              onClick={() => desk.write({ sound: null })}
            >
              <X size={16} />
            </IconButton>
          </p>
        )}
        <div className="max-h-[45dvh] overflow-y-auto overscroll-contain p-2 empty:hidden">
          <PollEditor desk={desk} />
        </div>
        <PostTray desk={desk} />
        <FilmRow filming={filming} />
        <div className="flex items-end gap-0.5">
          <AttachMenu
            desk={desk}
            onPoll={() => field.current?.focus()}
            trigger={
              <IconButton
                label={translate("Прикрепить")}
                disabled={isRecording || options !== null}
                className={classes(files.length > 0 && "text-primary")}
              >
                {isSoft ? <MaskIcon name="attach" size={22} /> : <Paperclip size={22} />}
              </IconButton>
            }
          />
          <IconButton
            label={translate("Звук пуша")}
            disabled={isRecording}
            onClick={() => setChoosingSound(true)}
            className={classes(sound && "text-primary")}
          >
            <Bell size={21} />
          </IconButton>
          <textarea
            ref={field}
            rows={1}
            value={text}
            disabled={isRecording}
            placeholder={placeholder}
            aria-label={placeholder}
            onChange={({ target }) => desk.write({ text: target.value })}
            onPaste={(event) => {
              const pasted = pastedFiles(event.clipboardData);
              // Without files, or when the desk refuses them, the browser pastes as usual. Only
              // files that are really taken over suppress the default.
              if (pasted.length === 0 || !desk.mayAttach()) return;
              event.preventDefault();
              desk.addPostFiles(pasted);
            }}
            className="min-h-10 min-w-0 flex-1 resize-none bg-transparent placeholder:text-[length:min(1em,5vw)] px-2.5 py-2 text-body outline-none"
          />
          {isWritten && !isRecording ? (
            <IconButton label={translate("Опубликовать")} variant="primary" onClick={desk.publishPost}>
              <MaskIcon name="send" size={20} />
            </IconButton>
          ) : (
            <span ref={restAtFirst} className="flex gap-0.5">
              <FilmButtons filming={filming} />
            </span>
          )}
        </div>
      </div>
      {options === null && <PostDropZone composer={box} desk={desk} />}
      {isChoosingSound && (
        <SoundPicker
          title={translate("Звук уведомления для поста")}
          current={sound?.id}
          onClose={() => setChoosingSound(false)}
          onPick={(picked) => {
            // Choosing closes the picker and puts the sound into the draft, where the row above
            // the field shows its name.
            setChoosingSound(false);
            desk.write({ sound: picked });
          }}
        />
      )}
    </div>
  );
}
