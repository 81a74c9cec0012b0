/*
 * Draws the field and the button for writing into a feed. The text lives in the feed's own store
 * instead of component state, so a draft outlives this component and a refused message can return
 * to the same field. Typing goes through write, while Enter and the form's submit both end in
 * send, which empties the field and hands the trimmed text to the feed.
 */
import type { KeyboardEvent } from "react";
import { IconButton, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { sendActivity } from "@/stores/activity";
import type { Feed } from "./Feed";

const isTouchFirst = () => matchMedia("(pointer: coarse)").matches;

export function Composer({ feed, onSend }: { feed: Feed; onSend: () => void }) {
  const t = useT();
  const text = useStore(feed.text);

  const write = (next: string) => {
    feed.text.set(next);
    // Text made only of spaces counts as "stop", by the same trim test that keeps send from
    // posting it.
    sendActivity(feed.chatId, next.trim() ? "typing" : "stop");
  };
  const send = () => {
    const content = text.trim();
    if (!content) return;
    // Clearing has to come before feed.send: a refused message is put back into this same store,
    // and a later clearing could wipe it. It also reports "stop", since the new text is empty.
    write("");
    onSend();
    feed
      .send(content)
      .catch((error: Error) => toast.error(t("Ошибка отправки: {error}", { error: error.message })));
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
        className="bar lift-2 mx-auto flex max-w-[56rem] items-end gap-2 rounded-[26px] p-1.5 wide:bg-transparent wide:p-0 wide:shadow-none"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load a page.
          event.preventDefault();
          send();
        }}
      >
        <textarea
          rows={1}
          autoFocus={!isTouchFirst()}
          value={text}
          placeholder={t("Сообщение")}
          aria-label={t("Сообщение")}
          onChange={(event) => write(event.target.value)}
          onKeyDown={onKeyDown}
          className="field-sizing-content max-h-[6.5rem] min-h-10 flex-1 resize-none rounded-input bg-surface-3 px-4 py-2 text-body"
        />
        <IconButton
          type="submit"
          label={t("Отправить")}
          variant="primary"
          disabled={!text.trim()}
          // the field keeps the focus, and the phone its keyboard
          onPointerDown={(event) => event.preventDefault()}
        >
          <MaskIcon name="send" size={20} />
        </IconButton>
      </form>
    </div>
  );
}
