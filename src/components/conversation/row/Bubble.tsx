/*
 * Draws the frame of one message or album and, inside it, each kind of content the row carries.
 * The caller has already worked out the `content`, which settles the frame, the sorting of an
 * album and the place of the time; the bubble then tests the message's fields one after another,
 * so several parts can appear together. Menu, reaction and sound presses end in the row context's
 * actions, after the shared `gestures` object has been asked about touches, swipes and repeated
 * events.
 */
import { FileLock2, Music2, Pause } from "lucide-react";
import { type MouseEvent, use } from "react";
import { LinkCard } from "@/components/content/cards";
import { useVideoNoteSelector, VideoNoteMessage } from "@/components/content/video-notes";
import { classes, MaskIcon } from "@/components/kit";
import { StickerView } from "@/components/stickers/animated";
import { hideKeyboard } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Row } from "@/stores/conversation";
import { BigEmoji } from "./BigEmoji";
import { isGeoMessage, isSealed, originOf, type RowContent } from "./content";
import { type MessageRowProps, RowContext } from "./context";
import { DeliveryLines } from "./delivery";
import { AlbumFiles, SingleFile } from "./files";
import { gestures } from "./gestures";
import { Answered, ForwardHeader, ViaBotHeader } from "./headers";
import { LocationBubble } from "./map/LocationBubble";
import { OWN_TAPS } from "./presses";
import { MessageText, TEXT, WrittenText } from "./text";
import { Time } from "./time";
import { TranscribeButton, Transcript } from "./voice/transcript";
import { VoiceMessagePlayer } from "./voice/VoiceMessagePlayer";

export interface BubbleProps extends Pick<MessageRowProps, "chatId" | "place"> {
  /**
   * More than one for an album. The header of a forward is given their count, and a `delivery` on
   * any one of them brings up the delivery lines.
   */
  rows: readonly Row[];
  content: RowContent;
  isOwn: boolean;
}

/** All that a message says, in its frame. */
export function Bubble({ chatId, rows, content, place, isOwn }: BubbleProps) {
  const { actions } = use(RowContext);
  // For an album, this one `message` stands for the whole: the menu, the reaction and the headers
  // go by it, while the captions are drawn from their own rows.
  const { message, album, card, bigEmoji, isFrameless, isEmpty, timePlace } = content;
  // Marks and actions go by `_key`; the voice player is also given `id`.
  const { _key: key, reply_to, via_bot, sticker, sound, voice_url, video_url } = message;
  const isForwarded = Boolean(message.forwarded_title || message.forwarded_from);
  // Big emoji and album captions draw the text themselves, and a place on the map is shown without
  // it. The test on the captions passes both when there is no album and when an album has none.
  const hasText = Boolean(message.content) && !bigEmoji && !album?.captions.length && !isGeoMessage(message);
  // The order of the checks matters. A mouse on a link leaves before `preventDefault`, so the
  // browser's menu still opens there; on touch the same link gets the app's menu.
  const onContextMenu = (event: MouseEvent) => {
    // the browser's own menu copies an address, or opens it elsewhere
    if (!gestures.isTouch && (event.target as Element).closest("a[href]")) return;
    event.preventDefault();
    // Stands after `preventDefault`: a repeated event must not open the app's menu again, nor
    // bring up the browser's in its place.
    if (gestures.isRepeated(event.timeStamp)) return;
    // Ends the gesture in progress, just as RowFrame does when the browser cancels the pointer, so
    // the press that opened the menu doesn't go on as something else.
    gestures.cancel();
    if (gestures.isTouch) hideKeyboard();
    // A mouse passes its position in the window, to give the menu a place; touch passes none.
    actions.openMenu(key, gestures.isTouch ? undefined : { x: event.clientX, y: event.clientY });
  };
  // Headers come first and the delivery lines last. Between them, stickers, notes and voice stand
  // above the text, files below it. `bubble-own` or `bubble-in` goes only to the last bubble of a
  // run, and a frameless message gets neither.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: a pointer's short ways; each has a control or a menu entry
    <div
      data-bubble
      onContextMenu={onContextMenu}
      onClick={({ timeStamp }) => {
        // A swipe can end in a click as well; without the check, swiping a message to answer it
        // would also play its sound.
        if (sound && !gestures.hasJustSwiped(timeStamp)) actions.playSound(key);
      }}
      onDoubleClick={() => {
        // Touch takes another way: RowFrame hands `gestures` a `react` callback of its own. A
        // message that still has a `delivery` isn't sent yet, so it takes no reaction.
        if (gestures.isTouch || message.delivery || !gestures.isDoubleClick(key)) return;
        // the double click has selected a word
        getSelection()?.removeAllRanges();
        // No reaction is named here, unlike in the reaction bar, which passes the entry that was
        // pressed.
        actions.react(key);
      }}
      className={classes(
        "max-w-full",
        isFrameless
          ? classes("msg-bare", isOwn && "[&>.msg-note]:ml-auto")
          : classes("msg-bubble on-fill", isOwn ? "msg-own" : "msg-peer"),
        !isFrameless && place.lastOfRun && (isOwn ? "bubble-own" : "bubble-in"),
      )}
    >
      {isForwarded && !place.forwardRun && <ForwardHeader content={content} count={rows.length} />}
      {via_bot && <ViaBotHeader bot={via_bot} />}
      {reply_to && <Answered chatId={chatId} target={reply_to} />}
      {sound && <SoundChip message={message} name={sound.name} />}
      {sticker?.file_url && (
        <StickerView url={sticker.file_url} alt={sticker.emoji || translate("Стикер")} className="size-32" />
      )}
      {isEmpty && <p className="italic opacity-85">{translate("Вложение удалено")}</p>}
      {video_url && <VideoNote chatId={chatId} message={message} url={video_url} isOwn={isOwn} />}
      {voice_url && (
        <>
          {/* in a narrow chat the button stands below the player */}
          <div className="flex w-[min(72vw,22.5rem)] max-w-full flex-wrap items-center gap-x-2">
            <VoiceMessagePlayer
              id={message.id}
              unsentId={key}
              url={voice_url}
              seconds={message.voice_duration ?? 0}
              play={(from) => actions.play(key, from)}
            />
            <TranscribeButton message={message} />
          </div>
          <Transcript message={message} />
        </>
      )}
      {card && <LinkCard url={card.url} text={message.content ?? ""} own={isOwn && !isFrameless} />}
      {album?.captions.map((row, at) => (
        <div
          key={row._key}
          className={classes(
            "flow-root",
            // as wide as the pictures, however long the text is
            album.media.length > 0 && "mb-1.5 w-0 min-w-full",
          )}
        >
          {album.isMixed && <p className="text-tiny font-semibold opacity-85">{originOf(row)}</p>}
          <span className={TEXT}>
            <WrittenText message={row} text={row.content ?? ""} />
          </span>
          {timePlace === "caption" && at === album.captions.length - 1 && (
            <Time row={message} isOwn={isOwn} isInline />
          )}
        </div>
      ))}
      {message.cipher && <Sealed message={message} isOwn={isOwn} />}
      {isGeoMessage(message) && (
        <LocationBubble lat={Number(message.geo_lat)} lng={Number(message.geo_lng)}>
          {timePlace === "map" && <Time row={message} isOwn={isOwn} isInline />}
        </LocationBubble>
      )}
      {bigEmoji && <BigEmoji message={message} emoji={bigEmoji} />}
      {hasText && <MessageText content={content} isOwn={isOwn} />}
      {album && <AlbumFiles album={album} isOwn={isOwn} />}
      {!album && message.file_url && <SingleFile content={content} isOwn={isOwn} />}
      {rows.some(({ delivery }) => delivery) && <DeliveryLines chatId={chatId} rows={rows} />}
    </div>
  );
}

/**
 * The message's sound as a real button, so that the keyboard reaches what the bubble offers only
 * to a click. OWN_TAPS is spread before `onClick`, so the handler written here wins if both have
 * one.
 */
function SoundChip({ message, name }: { message: Row; name: string }) {
  const { marks, actions } = use(RowContext);
  // The selector yields a plain boolean: when another sound starts, it stays the same for the
  // chips that neither stop nor begin.
  const isPlaying = useStore(marks, ({ playingSoundId }) => playingSoundId === message._key);
  return (
    <button
      type="button"
      {...OWN_TAPS}
      aria-pressed={isPlaying}
      onClick={(event) => {
        // else the bubble's own handler would play it too
        event.stopPropagation();
        actions.playSound(message._key);
      }}
      className="msg-note press my-1 flex max-w-full items-center gap-1.5 rounded-pill tint-12 px-2.5 py-1 text-small font-semibold"
    >
      {isPlaying ? <Pause size={14} fill="currentColor" /> : <MaskIcon name="soundPlay" size={13} />}
      <Music2 size={13} className="shrink-0" />
      <span className="truncate">{name}</span>
    </button>
  );
}

interface VideoNoteProps {
  chatId: string;
  message: Row;
  url: string;
  isOwn: boolean;
}

/**
 * The transcribe button stands beside the note, on its left for own messages because the row is
 * reversed. The wrapper around the transcript takes no room while it is empty.
 */
function VideoNote({ chatId, message, url, isOwn }: VideoNoteProps) {
  const { _key: key, sender, created_at, video_poster } = message;
  // The selector's state is shared by the notes, so the mode alone would take the transcribe
  // button from all of them. With the id compared too, only the enlarged note loses it.
  const isBig = useVideoNoteSelector(({ note, mode }) => note?.id === key && mode === "big");
  return (
    <>
      <div className={classes("flex items-end gap-2", isOwn && "flex-row-reverse")}>
        <VideoNoteMessage
          id={key}
          url={url}
          seconds={message.video_duration ?? 0}
          own={isOwn}
          mirror={message.video_mirror}
          flip={message.video_flip}
          poster={video_poster}
          chatId={chatId}
          sender={sender ?? null}
          at={created_at}
        />
        {!isBig && <TranscribeButton message={message} />}
      </div>
      <div className="msg-note empty:hidden">
        <Transcript message={message} />
      </div>
    </>
  );
}

/** In place of an encrypted message that isn't decrypted yet, or can't be on this device. */
function Sealed({ message, isOwn }: { message: Row; isOwn: boolean }) {
  // Decides what a sealed message says: with a key the dots stand for a text still to come,
  // without one the reader is sent to another device.
  const { hasKey } = use(RowContext);
  const { opened } = message;
  if (isSealed(message)) {
    return (
      <div className="flow-root">
        {hasKey ? "…" : translate("🔒 Сообщение доступно на другом устройстве")}
        <Time row={message} isOwn={isOwn} isInline />
      </div>
    );
  }
  // Nothing is left to say here when no file was attached or the file is ready: `shownOf` has then
  // put the opened fields into the message, and the bubble's other parts draw them. What goes on
  // is a file that is still loading or has failed.
  if (!opened?.media || opened.state === "ready") return null;
  const { th, name, size } = opened.media;
  // A file of 300 bytes would round to 0, so 1 is the least that is shown; 1536 bytes are 1.5 and
  // become 2.
  const kilobytes = Math.max(1, Math.round(size / 1024));
  return (
    <div className="flex items-center gap-2.5 py-1">
      {th ? (
        <img src={`data:image/jpeg;base64,${th}`} alt="" className="size-12 rounded-[10px] object-cover" />
      ) : (
        <span className="grid size-12 place-items-center rounded-[10px] tint-15">
          <FileLock2 size={20} />
        </span>
      )}
      <span className="min-w-0">
        <span className="block text-row font-medium">
          {translate(opened.state === "error" ? "Не удалось открыть файл" : "Загружаю…")}
        </span>
        <span className="block truncate text-small opacity-85">
          {/* as text, whatever the other side wrote there */}
          {`${name} · ${translate("{n} КБ", { n: kilobytes })}`}
        </span>
      </span>
    </div>
  );
}
