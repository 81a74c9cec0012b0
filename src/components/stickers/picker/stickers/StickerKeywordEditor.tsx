/*
 * Opens a dialog on one existing sticker, where its keyword can be changed or the sticker deleted.
 * The typed word is kept here until it is saved; saving, deleting and closing are callbacks, so
 * the parent does the requests and takes the dialog away.
 */
import { useState } from "react";
import { Button, Dialog, DialogContent, DialogFooter, DialogTitle } from "@/components/kit";
import { StickerView } from "@/components/stickers/animated";
import { useT } from "@/platform/i18n";
import type { Sticker } from "@/server/api/records";
import { KeywordField } from "./KeywordField";

interface StickerKeywordEditorProps {
  sticker: Sticker;
  /**
   * Blocks saving and deleting while work is under way; the dialog can still be closed.
   */
  isBusy: boolean;
  onSave: (keyword: string) => void;
  onDelete: () => void;
  onClose: () => void;
}

/** Changes the word that offers an own sticker, or deletes the sticker. */
export function StickerKeywordEditor(props: StickerKeywordEditorProps) {
  const { sticker, isBusy, onSave, onDelete, onClose } = props;
  const t = useT();
  // Read from the sticker on mount only. Showing another sticker needs a fresh mount, or the field
  // keeps the former word.
  const [keyword, setKeyword] = useState(sticker.keyword ?? "");
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent>
        <DialogTitle className="px-9 text-center">{t("Макрос стикера")}</DialogTitle>
        <StickerView url={sticker.file_url} alt={sticker.emoji ?? ""} className="mx-auto size-32" />
        <form
          className="contents"
          onSubmit={(event) => {
            event.preventDefault();
            // The field strips blanks from what is typed, so the trim matters only for a stored
            // word left untouched. An empty word is passed on too and means no hint.
            if (!isBusy) onSave(keyword.trim());
          }}
        >
          <KeywordField
            value={keyword}
            onChange={setKeyword}
            placeholder={t("Макрос (пусто — не подсказывать)")}
          />
          <DialogFooter>
            <Button variant="ghost" disabled={isBusy} onClick={onDelete} className="text-destructive">
              {t("Удалить")}
            </Button>
            <Button type="submit" disabled={isBusy}>
              {t("Сохранить")}
            </Button>
          </DialogFooter>
        </form>
      </DialogContent>
    </Dialog>
  );
}
