/*
 * Edits the draft of a comment, which lives in the feeds store and not here: text, answered
 * comment and attachment are read from it and written back with each change, so that PostComments
 * can set the answered comment from outside. Sending is the owner's work; the composer just calls
 * onSend and keeps the focus in the field.
 */
import { ArrowUp, Image, Music2, Paperclip, X } from "lucide-react";
import { type ChangeEvent, type RefObject, useRef, useState } from "react";
import { classes, IconButton, Menu, MenuItem, useAutoGrowTextarea } from "@/components/kit";
import { SOUNDS } from "@/components/media/tray";
import { takeFiles, useFileUrl } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { type CommentAttachment, commentDraftOf, isBlank } from "@/stores/feeds";

const HIGHEST_PX = 112;

interface ComposerProps {
  postId: string;
  /**
   * Owned by PostComments, which focuses the field when an answer is begun.
   */
  field: RefObject<HTMLTextAreaElement | null>;
  onSend: () => void;
}

export function Composer({ postId, field, onSend }: ComposerProps) {
  // Looked up once: a composer stays with the draft of the post that it was mounted for.
  const [draft] = useState(() => commentDraftOf(postId));
  const written = useStore(draft);
  const { text, replyTo, attachment } = written;
  const pictures = useRef<HTMLInputElement>(null);
  const sounds = useRef<HTMLInputElement>(null);
  useAutoGrowTextarea(field, text, HIGHEST_PX);

  // Merges into the draft as it is now, so picking a file or dropping the answered comment doesn't
  // touch the text.
  const change = (fields: Partial<typeof written>) => draft.set((held) => ({ ...held, ...fields }));
  // The kind comes from the input that was used, not from the file itself. A new file replaces the
  // earlier one: a draft has one attachment.
  const choose = (kind: CommentAttachment["kind"]) => (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = takeFiles(event);
    // Without a file the earlier attachment stays.
    if (file) change({ attachment: { file, kind } });
  };
  const send = () => {
    onSend();
    // the send button, now disabled, would lose the focus to the page
    field.current?.focus();
  };
  // The answer goes before the attachment: with a picture attached to an answer the field still
  // reads "Ответ…".
  const placeholder = replyTo ? "Ответ…" : attachment ? "Подпись…" : "Комментарий…";
  return (
    <div className="flex flex-col gap-2 border-t border-divider pt-3">
      {replyTo && (
        <div className="flex items-center gap-2 border-l-2 border-primary pl-2.5 text-small">
          <span className="min-w-0 flex-1 truncate">
            <span className="font-semibold">
              {translate("Ответ {name}", { name: replyTo.author?.username ?? "" })}:
            </span>{" "}
            {replyTo.content}
          </span>
          <IconButton
            label={translate("Не отвечать")}
            onClick={() => change({ replyTo: null })}
            className="size-7"
          >
            <X size={16} />
          </IconButton>
        </div>
      )}
      {attachment && <Attached {...attachment} onRemove={() => change({ attachment: null })} />}
      <div className="flex items-end gap-1.5">
        <Menu
          side="top"
          align="start"
          trigger={
            <IconButton
              label={translate("Прикрепить")}
              className={classes("mb-0.5", attachment ? "text-primary" : "text-muted-foreground")}
            >
              <Paperclip size={20} />
            </IconButton>
          }
        >
          <MenuItem icon={<Image size={20} />} onSelect={() => pictures.current?.click()}>
            {translate("Фото")}
          </MenuItem>
          <MenuItem icon={<Music2 size={20} />} onSelect={() => sounds.current?.click()}>
            {translate("Музыка")}
          </MenuItem>
        </Menu>
        <input ref={pictures} type="file" accept="image/*" hidden onChange={choose("image")} />
        <input ref={sounds} type="file" accept={SOUNDS} hidden onChange={choose("audio")} />
        <textarea
          ref={field}
          rows={1}
          value={text}
          onChange={({ target }) => change({ text: target.value })}
          placeholder={translate(placeholder)}
          aria-label={translate(placeholder)}
          className="min-h-11 min-w-0 flex-1 resize-none rounded-input placeholder:text-[length:min(1em,5vw)] border border-border bg-surface-3 px-4 py-2.5 text-body"
        />
        <IconButton
          label={translate("Отправить")}
          variant="primary"
          disabled={isBlank(written)}
          onMouseDown={(event) => event.preventDefault()} // the field keeps the focus, so that a phone's keyboard stays open
          onClick={send}
          className="mb-0.5"
        >
          <ArrowUp size={20} />
        </IconButton>
      </div>
    </div>
  );
}

/**
 * Shows what is attached: a picture as a thumbnail, a sound as an icon, both with the file's name.
 */
function Attached({ file, kind, onRemove }: CommentAttachment & { onRemove: () => void }) {
  // The hook must run at each drawing, whatever the kind; for a sound it is given null instead of
  // the file, as there is nothing to preview.
  const url = useFileUrl(kind === "image" ? file : null);
  return (
    <div className="flex items-center gap-2.5 text-small">
      <span className="grid size-12 shrink-0 place-items-center overflow-hidden rounded-[10px] bg-surface-4">
        {url && <img src={url} alt="" className="size-full object-cover" />}
        {kind === "audio" && <Music2 size={20} />}
      </span>
      <span className="min-w-0 flex-1 truncate">{file.name}</span>
      <IconButton label={translate("Убрать вложение")} onClick={onRemove}>
        <X size={18} />
      </IconButton>
    </div>
  );
}
