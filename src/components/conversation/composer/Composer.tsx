/*
 * Draws the bar in which a message is written, with its chips, hints, attachments, recording and
 * sticker panel. One `Desk` per mounted composer holds the field, the panel and the handlers, and
 * the parts below get it or the window's state. What is written lives in `state.composer`; each
 * part subscribes to just the piece it needs, so that a key press doesn't redraw the whole bar.
 * `TextField` starts the desk and attaches the real textarea to it, and only an active window
 * takes the focus.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import {
  RecordControls,
  RecordStrip,
  useIsRecordPanelOpen,
  useIsRecordPressed,
} from "@/components/conversation/recording";
import type { WindowState } from "@/components/conversation/state";
import { classes, IconButton, MaskIcon, restAtFirst } from "@/components/kit";
import { DropZone, pastedFiles, windowAround } from "@/components/media/tray";
import { afterPaint, useAfterPaint } from "@/platform/after-paint";
import { Cleanup, listen } from "@/platform/cleanup";
import { standing } from "@/platform/edges";
import { isAndroid, isTouchFirst, vibrate } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useNarrowScreen } from "@/platform/viewport";
import { useSoftStyle } from "@/stores/theme";
import { AttachMenu } from "./AttachMenu";
import { AttachmentTray } from "./AttachmentTray";
import { EditChip, ReplyChip, SendAsChip, SoundChip } from "./chips";
import { Desk } from "./Desk";
import { FormatBar } from "./FormatBar";
import { HintLists } from "./hints/HintLists";
import { MiniAppBar } from "./MiniAppBar";
import { forgetComposerHeight, publishComposerHeight } from "./panel/compose-height";
import { stickerPicker } from "./panel/picker";
import { StickerPanel } from "./panel/StickerPanel";
import { keepFocus, usePress } from "./pressing";
import { ScheduledStrip } from "./ScheduledStrip";
import { hasContent, sendContent } from "./sending";
import { ComposeMirror } from "./text/ComposeMirror";

export function Composer({ state, isActive }: { state: WindowState; isActive: boolean }) {
  const t = useT();
  // Made by the initializer, so redraws keep the same desk and with it the text field's effects,
  // which depend on it.
  const [desk] = useState(() => new Desk(state));
  const { field, panel } = desk;
  const isNarrow = useNarrowScreen();
  // The soft look is for narrow screens only. It lays the bar over the messages instead of below
  // them, and moves the sticker panel under the buttons.
  const isSoft = useSoftStyle() && isNarrow;
  const composer = useRef<HTMLDivElement>(null);
  const isRecordPanelOpen = useIsRecordPanelShown(state);

  // Only the active window registers its bar. What the call returns is the effect's cleanup, so
  // the bar is given up when the window stops being active.
  useLayoutEffect(() => (isActive ? standing.bar(composer.current) : undefined), [isActive]);
  useLayoutEffect(
    () => (isSoft ? forgetComposerHeight(windowAround(composer.current!)) : undefined),
    [isSoft],
  );
  // Since the soft bar covers the messages, its height has to be published for others to know. The
  // other look takes up its own room and returns early.
  useLayoutEffect(() => {
    if (!isSoft || !isActive) return;
    return publishComposerHeight(composer.current!, windowAround(composer.current!), state);
  }, [isSoft, isActive, state]);

  return (
    <div
      ref={composer}
      className={classes(
        "kb-lift z-10 px-3",
        isSoft
          ? "absolute inset-x-0 bottom-0 pb-[calc(max(var(--mint-nav-space,0px),var(--kb-sab,0px))+0.5rem)]"
          : "relative shrink-0 border-t border-border bg-background py-2 pb-[calc(max(var(--mint-nav-space,0px),var(--kb-sab,0px))+0.5rem)] wide:px-6 wide:py-4",
      )}
    >
      <div
        className={classes(
          "mx-auto max-w-[56rem]",
          BOX,
          // messages and wallpaper shine through the bar: the usual grey would be lost there
          isSoft
            ? "bar lift-2 in-data-[base=dark]:outline in-data-[base=dark]:outline-ink/10 [&_textarea]:placeholder:text-foreground/80"
            : "border border-border bg-surface-1",
        )}
      >
        <FormatBar field={field} />
        <SoundChip state={state} />
        <SendAsChip state={state} />
        <EditChip state={state} />
        <ReplyChip state={state} />
        <HintLists
          hints={desk.hints}
          onMention={desk.chooseMention}
          onResult={desk.chooseResult}
          onEmoji={desk.pickCustomEmoji}
          onSticker={desk.chooseSticker}
        />
        <ScheduledStrip state={state} />
        <AttachmentTray state={state} />
        <RecordStrip state={state} isActive={isActive} send={sendContent} />
        <MiniAppBar state={state} />
        {!isSoft && <StickerPanel {...{ state, field, panel, composer, isSoft, isActive }} />}
        <div className="flex items-end gap-0.5">
          {!(isSoft && isRecordPanelOpen) && (
            <AttachMenu state={state} isSoft={isSoft} onFiles={desk.attach} />
          )}
          <StickerButton desk={desk} />
          <TextField desk={desk} isActive={isActive} isHidden={isRecordPanelOpen} />
          <SendOrRecord desk={desk} />
        </div>
        {isSoft && <StickerPanel {...{ state, field, panel, composer, isSoft, isActive }} />}
      </div>
      <DropZone
        composer={composer}
        title={t("Отпусти — отправлю в чат")}
        hint={t("картинка уйдёт как фото, видео — как видео, остальное — файлом")}
        onFiles={desk.attach}
      />
    </div>
  );
}

/** False as soon as something is written. While the panel is closed, typing and sending redraw nothing here. */
function useIsRecordPanelShown(state: WindowState): boolean {
  // While the panel is closed the selector gives false whatever is written. Once it is open, the
  // first content turns the result false, except during a press: then it stays true, so the field
  // remains hidden until the press ends.
  const isOpen = useIsRecordPanelOpen(state);
  const isPressed = useIsRecordPressed(state);
  return useStore(state.composer, (held) => isOpen && (isPressed || !hasContent(held)));
}

/** Changes the button only after the paint: drawing the other one would delay the sent message. */
function SendOrRecord({ desk }: { desk: Desk }) {
  // A press on the recorder outweighs what is written: `RecordControls` must stay mounted until
  // the finger is lifted, or the press would lose its element.
  const { state } = desk;
  const isPressed = useIsRecordPressed(state);
  const isWritten = useAfterPaint(useStore(state.composer, hasContent) && !isPressed);
  if (isWritten) return <SendButton desk={desk} />;
  return (
    // "Отправить" stood here until now: a double click or a long press on it must not start a recording
    <span ref={restAtFirst} className="inline-grid">
      <RecordControls state={state} />
    </span>
  );
}

const BOX = "rounded-[26px] p-1.5";

/**
 * Not drawn in secret chats, nor while the picker has no `Part`, since the button would then have
 * nothing to open.
 */
function StickerButton({ desk: { state, panel } }: { desk: Desk }) {
  const t = useT();
  const isOpen = useStore(panel.isOpen);
  const isSecret = useStore(state.conversation.kind, (kind) => kind === "secret");
  if (isSecret || !stickerPicker.Part) return null;
  return (
    <IconButton {...keepFocus} label={t("Стикеры")} aria-expanded={isOpen} onClick={() => panel.toggle()}>
      <MaskIcon name="sticker" size={22} />
    </IconButton>
  );
}

function SendButton({ desk: { state, send } }: { desk: Desk }) {
  const t = useT();
  // Tells by its result whether options were opened: false while a message is being edited and in
  // secret chats.
  const openOptions = () => {
    const { editing } = state.composer.get();
    if (editing || state.conversation.kind.get() === "secret") return false;
    vibrate(10);
    // Has to be read before the blur, after which the textarea is no longer the active element. It
    // goes along with the overlay, which thus knows that the field had the focus.
    const refocus = isTouchFirst() && document.activeElement instanceof HTMLTextAreaElement;
    if (refocus) (document.activeElement as HTMLElement).blur();
    state.open({ kind: "send-options", refocus });
    return true;
  };
  return (
    <IconButton ref={usePress(send, openOptions)} label={t("Отправить")} variant="primary">
      <MaskIcon name="send" size={20} />
    </IconButton>
  );
}

/** The field itself, and over it its custom emoji. */
function TextField({ desk, isActive, isHidden }: { desk: Desk; isActive: boolean; isHidden: boolean }) {
  const t = useT();
  const { state, field, panel } = desk;
  const element = useRef<HTMLTextAreaElement>(null);
  // Narrowed to a yes or no: typing redraws the textarea's part only when the first custom emoji
  // comes or the last one goes.
  const isMirrored = useStore(state.composer, ({ customEmojiRanges }) => customEmojiRanges.length > 0);

  // A layout effect, so the text and the field's size are in place before the first paint.
  useLayoutEffect(() => {
    const cleanup = new Cleanup();
    // sets the text before the field is attached: measuring it twice would lay out the window twice
    cleanup.add(desk.start());
    cleanup.add(field.attach(element.current!));
    cleanup.add(listen(element.current!, "keydown", desk.onComposeKeyDown));
    return () => cleanup.run();
  }, [desk, field]);

  // Apart from the effect above, because the desk stays attached while the window is inactive;
  // only `attend` and the focus follow `isActive`. On touch devices the focus is left alone, as it
  // would bring up the keyboard.
  useEffect(() => {
    if (!isActive) return;
    const cleanup = new Cleanup();
    cleanup.add(desk.attend());
    // after the paint, since focusing forces a layout
    if (!isTouchFirst()) cleanup.add(afterPaint(field.focus));
    return () => cleanup.run();
  }, [isActive, desk, field]);

  return (
    <div
      className={classes(
        "relative min-h-10 min-w-0 flex-1 transition-opacity duration-normal [contain:size_layout]",
        isHidden && "invisible opacity-0",
      )}
    >
      <textarea
        ref={element}
        rows={1}
        placeholder={t("Сообщение")}
        aria-label={t("Сообщение")}
        autoCorrect="on"
        autoCapitalize="sentences"
        spellCheck={!isAndroid()}
        enterKeyHint={isTouchFirst() ? "enter" : "send"}
        onFocus={panel.yieldToKeyboard}
        onClick={panel.yieldToKeyboard}
        onPaste={(event) => {
          // A paste without files is left to the browser, which inserts the text. With files the
          // default is stopped, so that no text that came along lands in the field as well.
          const files = pastedFiles(event.clipboardData);
          if (files.length === 0) return;
          event.preventDefault();
          desk.attach(files);
        }}
        className={classes(
          "block max-h-[6.5rem] min-h-10 w-full resize-none bg-transparent px-2.5 py-2 text-body outline-none placeholder:text-[length:min(1em,7vw)] placeholder:whitespace-nowrap",
          isMirrored && "compose-has-custom",
        )}
      />
      {isMirrored && <Mirror state={state} field={element} />}
    </div>
  );
}

/** Drawn anew with each key, while there is something to draw. */
function Mirror({ state, field }: { state: WindowState; field: RefObject<HTMLTextAreaElement | null> }) {
  // Subscribes to the whole composer, which is why this is a component of its own: the redraw for
  // each key stays here and doesn't reach the textarea.
  const { composerText, customEmojiRanges } = useStore(state.composer);
  return <ComposeMirror text={composerText} ranges={customEmojiRanges} field={field} />;
}
