/*
 * Draws the strip above the emoji list while one of the user's own emoji is being changed, and
 * draws nothing otherwise. What it shows comes from the store `editing.edit`, and its buttons and
 * field change that store through the same `EmojiEditing` object. In "edit" mode it offers to bind
 * or delete; "bind" replaces these with a form, whose text the list below can fill as well.
 */
import { Trash2 } from "lucide-react";
import { renderInlineEmoji } from "@/components/content/emoji";
import { Button, IconButton, Input, MaskIcon, useBusy } from "@/components/kit";
import { CustomEmoji } from "@/components/stickers/animated";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { EmojiEditing } from "./editing";

interface EditBarProps {
  editing: EmojiEditing;
  /** Whether standard emoji can be picked below. */
  standard: boolean;
}

/** Binds an own custom emoji to a standard one, or deletes it. */
export function EditBar({ editing, standard }: EditBarProps) {
  const t = useT();
  const edit = useStore(editing.edit);
  const [isSaving, run] = useBusy();
  // Stands after the hooks, which must run in the same order in every render, whether or not an
  // emoji is open.
  if (!edit) return null;
  const { mode, item, binding } = edit;
  const close = (
    <IconButton label={t("Закрыть")} onClick={editing.close} className="size-8 text-muted-foreground">
      <MaskIcon name="close" size={16} />
    </IconButton>
  );
  return (
    <div className="mb-1 flex min-h-11 shrink-0 items-center gap-1.5 rounded-input bg-surface-4/70 px-2 py-1">
      <CustomEmoji
        url={item.file_url}
        alt={item.emoji}
        repaint={item.repaint}
        loop={false}
        className="block size-8 shrink-0 object-contain"
      />
      {mode === "edit" ? (
        <>
          <p className="min-w-0 flex-1 text-small">
            {item.emoji
              ? renderInlineEmoji(t("Привязан к {emoji}", { emoji: item.emoji }), "")
              : t("Не привязан к эмодзи")}
          </p>
          <Button size="small" variant="ghost" onClick={editing.bind}>
            {t("Привязать")}
          </Button>
          <IconButton
            label={t("Удалить")}
            onClick={() => void editing.remove()}
            className="size-8 text-destructive"
          >
            <Trash2 size={17} />
          </IconButton>
          {close}
        </>
      ) : (
        <form
          className="contents"
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and load the page anew.
            event.preventDefault();
            // The button stays disabled while `isSaving` is true. A text that is no single emoji
            // leaves the form open, since `save` returns before it clears the store.
            void run(editing.save);
          }}
        >
          <Input
            autoFocus
            value={binding}
            onChange={({ target }) => editing.write(target.value)}
            onKeyDown={(event) => {
              if (event.key !== "Escape") return;
              // Escape gives up this change only; without the stop the key would go on to handlers
              // further up.
              event.stopPropagation();
              editing.close();
            }}
            aria-label={t("К какому эмодзи привязать")}
            placeholder={
              standard ? t("Эмодзи — с клавиатуры или из списка") : t("Обычный эмодзи с клавиатуры")
            }
            className="h-9 min-w-0 flex-1 px-3"
          />
          <Button type="submit" size="small" disabled={isSaving}>
            {t("Готово")}
          </Button>
          {close}
        </form>
      )}
    </div>
  );
}
