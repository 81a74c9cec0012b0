import { X } from "lucide-react";
import { type KeyboardEvent, useEffect, useEffectEvent, useLayoutEffect, useState } from "react";
import {
  finishLockedRecording,
  RecordControls,
  RecordStrip,
  useIsRecordPanelOpen,
} from "@/components/conversation/recording";
import type { WindowState } from "@/components/conversation/window";
import { classes, IconButton, MaskIcon } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { sendActivity } from "@/stores/activity";
import { lastMessageText, type Outgoing, outbox, takeReturned } from "@/stores/conversation";
import { readDraft, saveDraft } from "@/stores/drafts";
import { EMPTY_COMPOSER } from "./state";

const DRAFT_DELAY_MS = 400;
const SCROLL_DELAY_MS = 50;

const isTouchFirst = () => matchMedia("(pointer: coarse)").matches;

/** The field is its own master while one types in it; this is how the others reach it. */
function createField({ composer }: WindowState) {
  let element: HTMLTextAreaElement | null = null;
  return {
    hold(next: HTMLTextAreaElement | null) {
      element = next;
    },
    focus: () => element?.focus({ preventScroll: true }),
    setText(composerText: string) {
      if (element && element.value !== composerText) element.value = composerText;
      composer.set((held) => ({ ...held, composerText }));
    },
  };
}

/** What is typed waits for the next time the chat is opened. */
function useDraft({ chatId, composer }: WindowState, setText: (text: string) => void): void {
  useLayoutEffect(() => {
    setText(readDraft(chatId));
    const save = () => {
      const { composerText, editing } = composer.get();
      if (!editing) saveDraft(chatId, composerText);
    };
    let stopWaiting = () => {};
    const stop = composer.subscribe(() => {
      stopWaiting();
      stopWaiting = after(DRAFT_DELAY_MS, save);
    });
    return () => {
      stop();
      stopWaiting();
      save();
    };
  }, [chatId, composer, setText]);
}

export function Composer({ state, isActive }: { state: WindowState; isActive: boolean }) {
  const t = useT();
  const { chatId, composer } = state;
  const [field] = useState(() => createField(state));
  const { setText } = field;
  const hasText = useStore(composer, ({ composerText }) => composerText.trim() !== "");
  useDraft(state, setText);
  useEffect(() => {
    state.field.current = field;
    return () => {
      state.field.current = null;
    };
  }, [state, field]);

  // after painting: the focus forces a layout
  useEffect(() => {
    if (!isActive || isTouchFirst()) return;
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(field.focus);
    });
    return () => cancelAnimationFrame(frame);
  }, [isActive, field]);

  const takeBack = useEffectEvent(({ content, replyTo }: Outgoing): boolean => {
    const { composerText, attachments, editing } = composer.get();
    if (!("text" in content) || composerText.trim() || attachments.length > 0 || editing) return false;
    setText(content.text);
    composer.set((held) => ({ ...held, replyTo: replyTo ?? null }));
    return true;
  });
  useEffect(() => takeReturned(chatId, (message) => takeBack(message)), [chatId]);

  const isRecordPanelOpen = useIsRecordPanelOpen(state) && !hasText;
  const send = () => {
    if (finishLockedRecording(state)) return;
    const { composerText, replyTo } = composer.get();
    const text = composerText.trim();
    if (!text) return;
    const content = { text, entities: [], files: [] };
    const keys = outbox.send(chatId, { content, ...(replyTo && { replyTo }) });
    if (keys.length === 0) return;
    composer.set(EMPTY_COMPOSER);
    setText("");
    saveDraft(chatId, "");
    sendActivity(chatId, "stop");
    after(SCROLL_DELAY_MS, () => state.feed.current?.scrollToBottom(true));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // on a phone Enter begins a new line, and in Korean it ends a syllable
    if (event.key !== "Enter" || event.shiftKey || event.nativeEvent.isComposing || isTouchFirst()) return;
    event.preventDefault();
    send();
  };

  return (
    <div className="kb-lift -mt-17 shrink-0 px-3 pt-2 pb-[calc(max(var(--mint-nav-space,0px),var(--kb-sab,0px))+0.5rem)] wide:mt-0 wide:border-t wide:border-border wide:bg-background wide:px-6 wide:py-4">
      <form
        className="bar lift-2 mx-auto max-w-[56rem] rounded-[26px] p-1.5 wide:bg-transparent wide:p-0 wide:shadow-none"
        onSubmit={(event) => {
          event.preventDefault();
          send();
        }}
      >
        <ReplyChip state={state} />
        <RecordStrip state={state} isActive={isActive} />
        <div className="flex items-end gap-2">
          <textarea
            ref={field.hold}
            rows={1}
            placeholder={t("Сообщение")}
            aria-label={t("Сообщение")}
            onChange={({ target }) => {
              setText(target.value);
              sendActivity(chatId, target.value.trim() ? "typing" : "stop");
            }}
            onKeyDown={onKeyDown}
            className={classes(
              isRecordPanelOpen && "invisible",
              "field-sizing-content max-h-[6.5rem] min-h-10 flex-1 resize-none rounded-input bg-surface-3 px-4 py-2 text-body",
            )}
          />
          {!hasText && <RecordControls state={state} />}
          {hasText && (
            <IconButton
              type="submit"
              label={t("Отправить")}
              variant="primary"
              // the field keeps the focus, and the phone its keyboard
              onPointerDown={(event) => event.preventDefault()}
            >
              <MaskIcon name="send" size={20} />
            </IconButton>
          )}
        </div>
      </form>
    </div>
  );
}

/** What is being answered. */
function ReplyChip({ state: { composer, conversation } }: { state: WindowState }) {
  const t = useT();
  const replyTo = useStore(composer, (held) => held.replyTo);
  const row = useStore(conversation.list, (list) => replyTo && list?.byKey[replyTo.key]);
  if (!replyTo || !row) return null;
  return (
    <div className="flex items-center gap-2 px-4 pb-1.5 text-small">
      <p className="min-w-0 flex-1 truncate border-l-2 border-primary pl-2">
        <span className="font-semibold">{row.sender?.username}</span> {replyTo.quote ?? lastMessageText(row)}
      </p>
      <IconButton
        label={t("Не отвечать")}
        onClick={() => composer.set((held) => ({ ...held, replyTo: null }))}
        className="size-8"
      >
        <X size={18} />
      </IconButton>
    </div>
  );
}
