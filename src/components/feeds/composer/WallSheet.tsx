/*
 * Shows the dialog in which a post for the Wall is written, or a notice in its place when the
 * reader is banned. The form edits the desk's draft directly, so closing the dialog loses no
 * words, files or answers. Publishing goes to `desk.publishPost`, which checks the draft, empties
 * it and closes the sheet through `isSheetOpen`. The text area's ref is made at the top because
 * both the dialog's opening and the form's poll choice move the focus there.
 */
import { Paperclip, Settings2 } from "lucide-react";
import { type ClipboardEvent, useRef, useState } from "react";
import { formatBanDate } from "@/components/feeds/wall";
import {
  Button,
  CheckBox,
  Dialog,
  DialogContent,
  DialogTitle,
  IconButton,
  MaskIcon,
  TextArea,
} from "@/components/kit";
import { pastedFiles } from "@/components/media/tray";
import { canEnableAdult } from "@/platform/device";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { WallBan } from "@/server/api/records";
import { wallState } from "@/stores/chats";
import { AttachMenu } from "./AttachMenu";
import { PollEditor } from "./PollEditor";
import type { PostDesk } from "./PostDesk";
import { PostDropZone } from "./PostDropZone";
import { PostTray } from "./PostTray";

/** A new post for the Wall. */
export default function WallSheet({ desk, onClose }: { desk: PostDesk; onClose: () => void }) {
  // Undefined both without a ban and while the Wall's state is null, so the form is what shows
  // until a ban is known.
  const ban = useStore(wallState, (wall) => wall?.ban);
  const field = useRef<HTMLTextAreaElement>(null);
  // Listens on the whole dialog, so files can be pasted wherever the focus is inside it.
  const paste = (event: ClipboardEvent) => {
    const files = pastedFiles(event.clipboardData);
    // Plain text, and anything pasted while a poll is written, is left to the browser's usual
    // handling.
    if (files.length === 0 || !desk.mayAttach()) return;
    // Otherwise text that lies in the clipboard beside the files could land in the field as well.
    event.preventDefault();
    desk.addPostFiles(files);
  };
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        withClose={false}
        onPaste={ban ? undefined : paste}
        onOpenAutoFocus={(event) => {
          // Under a ban there is no text area and the ref is null: the dialog then picks its focus
          // itself.
          if (!field.current) return;
          event.preventDefault();
          field.current.focus();
        }}
        className="gap-3"
      >
        <header className="flex items-center gap-2.5">
          <MaskIcon name="navWall" size={22} />
          <DialogTitle className="min-w-0 flex-1">{translate("Новый пост")}</DialogTitle>
          <IconButton label={translate("Закрыть")} onClick={onClose}>
            <MaskIcon name="close" size={20} />
          </IconButton>
        </header>
        {ban ? <BanNotice ban={ban} /> : <Form desk={desk} field={field} />}
      </DialogContent>
    </Dialog>
  );
}

/**
 * A ban without `until` has no end and gets the wording for ever; the reason is left out when
 * there is none.
 */
function BanNotice({ ban: { until, reason } }: { ban: WallBan }) {
  return (
    <div role="status" className="grid gap-1.5 text-row">
      <p className="font-semibold">
        {until
          ? translate("Вам запретили писать на Стену до {date}", { date: formatBanDate(until) })
          : translate("Вам запретили писать на Стену навсегда")}
      </p>
      {reason && <p>{translate("Причина: {reason}", { reason })}</p>}
      <p className="text-muted-foreground">
        {translate("Покайтесь во грехе и возвращайтесь — читать и реагировать можно.")}
      </p>
    </div>
  );
}

interface FormProps {
  desk: PostDesk;
  /**
   * Owned by `WallSheet`; the form attaches it to its text area.
   */
  field: React.RefObject<HTMLTextAreaElement | null>;
}

function Form({ desk, field }: FormProps) {
  // Reads the draft as a whole, since the label, the file count and the buttons depend on
  // different parts of it.
  const { text, files, options } = useStore(desk.written);
  const isWallSafe = useStore(desk.marks, (marks) => marks.isWallSafe);
  // Not remembered: the settings are folded again each time the sheet is mounted. The choice
  // inside them is remembered, which is why a small 4+ stands beside the button while they are
  // folded and the mark is set.
  const [hasSettings, setSettings] = useState(false);
  // The area handed to the drop zone, which is there only while the post has no poll.
  const box = useRef<HTMLDivElement>(null);
  // With a poll the text becomes its question. The same words name the field for screen readers,
  // so tests that look it up by name depend on them.
  const placeholder = translate(options ? "Вопрос" : "Что нового?");
  // A poll counts as content even with nothing typed. The button then stays enabled, and
  // `publishPost` can say what is missing, such as the question.
  const isEmpty = !text.trim() && files.length === 0 && !options;
  return (
    <div ref={box} className="grid min-w-0 gap-3">
      <TextArea
        ref={field}
        rows={4}
        value={text}
        onChange={({ target }) => desk.write({ text: target.value })}
        placeholder={placeholder}
        aria-label={placeholder}
        className="min-h-28"
      />
      <PostTray desk={desk} />
      <PollEditor desk={desk} />
      {hasSettings && (
        <CheckBox checked={isWallSafe} onCheckedChange={(isSet) => desk.mark("isWallSafe", isSet)}>
          <b className="font-semibold">{translate("Контент 4+")}</b>{" "}
          {translate(
            canEnableAdult()
              ? "— без мата и материалов для взрослых. Без отметки пост увидят только те, кто включил «18+». Выбор запоминается."
              : "— без мата и материалов для взрослых. Без отметки пост видят не все. Выбор запоминается.",
          )}
        </CheckBox>
      )}
      <div className="flex flex-wrap items-center gap-2">
        <AttachMenu
          desk={desk}
          onPoll={() => field.current?.focus()}
          trigger={
            <Button
              variant="secondary"
              aria-label={translate("Прикрепить")}
              disabled={options !== null}
              className="px-4"
            >
              <Paperclip size={18} />
              {translate("Медиа")}
              {files.length > 0 && ` · ${files.length}`}
            </Button>
          }
        />
        <IconButton
          label={translate("Настройки поста")}
          aria-expanded={hasSettings}
          onClick={() => setSettings(!hasSettings)}
        >
          <Settings2 size={20} />
        </IconButton>
        {isWallSafe && !hasSettings && <span className="text-small text-muted-foreground">4+</span>}
        <Button disabled={isEmpty} onClick={desk.publishPost} className="ml-auto">
          {translate("Опубликовать")}
        </Button>
      </div>
      {options === null && <PostDropZone composer={box} desk={desk} />}
    </div>
  );
}
