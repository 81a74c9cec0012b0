import { useState } from "react";
import { Button, Dialog, DialogContent, DialogFooter, DialogTitle, TextArea } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { editMessage, type Row } from "@/stores/conversation";
import type { Feed } from "@/stores/feeds";

export interface EditPostProps {
  feed: Feed;
  post: Row;
  onClose: () => void;
}

/** Changes the text of a published post. */
export default function EditPost({ feed: { chatId, isWall }, post, onClose }: EditPostProps) {
  const [text, setText] = useState(post.content ?? "");
  const [isSaving, setSaving] = useState(false);
  const words = text.trim();
  const savePostEdit = async () => {
    if (isSaving || !words) return;
    if (words === post.content?.trim()) return onClose();
    setSaving(true);
    try {
      await editMessage(chatId, post._key, { text: words, entities: [] });
      onClose();
    } catch (error) {
      toastFailure(error, "Не удалось изменить");
      setSaving(false);
    }
  };
  return (
    <Dialog open onOpenChange={() => isSaving || onClose()}>
      <DialogContent withClose={false}>
        <DialogTitle>{translate("Изменить пост")}</DialogTitle>
        <TextArea
          rows={5}
          autoFocus
          value={text}
          onChange={({ target }) => setText(target.value)}
          aria-label={translate("Изменить пост")}
          className="min-h-32"
        />
        {isWall && (
          <p className="text-small text-muted-foreground">
            {translate("Пост можно изменить в течение суток после публикации.")}
          </p>
        )}
        <DialogFooter>
          <Button variant="secondary" disabled={isSaving} onClick={onClose}>
            {translate("Отмена")}
          </Button>
          <Button disabled={isSaving || !words} onClick={() => void savePostEdit()}>
            {translate(isSaving ? "Сохраняю…" : "Сохранить")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}
