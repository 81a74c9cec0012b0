/*
 * Asks for a keyword for one file before it becomes a sticker, with a preview and the number of
 * files still waiting. Each way out ends in one of two callbacks: onAdd takes the file, with or
 * without a word, and onDrop leaves it out. The sheet doesn't step through the queue itself; the
 * parent passes the file and the count.
 */
import { useState } from "react";
import {
  Button,
  Dialog,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  isAnimatedMedia,
  SilentVideo,
} from "@/components/kit";
import { useFileUrl } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { KeywordField } from "./KeywordField";

interface StickerMacroSheetProps {
  file: File;
  /** Files after this one. */
  waiting: number;
  /**
   * An empty string adds the sticker without a keyword.
   */
  onAdd: (keyword: string) => void;
  /** Leaves the file out. */
  onDrop: () => void;
}

/** Asks for the word that will offer a new sticker. */
export function StickerMacroSheet({ file, waiting, onAdd, onDrop }: StickerMacroSheetProps) {
  const t = useT();
  // Lives as long as the sheet is mounted: a new file prop alone doesn't clear the word typed for
  // the one before.
  const [keyword, setKeyword] = useState("");
  // The preview is left out while there is no url; the form works without it.
  const url = useFileUrl(file);
  const preview = "mx-auto size-32 rounded-input bg-surface-4/50 object-contain";
  return (
    <Dialog open onOpenChange={onDrop}>
      <DialogContent
        withClose={false}
        onPointerDownOutside={(event) => {
          // Keeps a press outside from counting as a dismissal, which would go through
          // onOpenChange to onDrop and lose the file.
          event.preventDefault();
          // A press outside adds the file without a word, whereas closing in another way, such as
          // with Escape, drops it.
          onAdd("");
        }}
      >
        <DialogHeader className="px-0">
          <DialogTitle>{t("Макрос стикера")}</DialogTitle>
          <DialogDescription>
            {t(
              "Слово, эмодзи или символ: наберёшь его в поле — стикер всплывёт подсказкой. Можно оставить пустым.",
            )}
          </DialogDescription>
          {isAnimatedMedia(file) && (
            <DialogDescription>
              {t("Анимированный стикер: длиннее 5 секунд — обрежется, звук уберётся.")}
            </DialogDescription>
          )}
        </DialogHeader>
        {url &&
          (file.type.startsWith("video/") ? (
            <SilentVideo src={url} loop onRefused={() => {}} className={preview} />
          ) : (
            <img src={url} alt="" className={preview} />
          ))}
        <form
          className="contents"
          onSubmit={(event) => {
            event.preventDefault();
            onAdd(keyword);
          }}
        >
          <KeywordField value={keyword} onChange={setKeyword} placeholder={t("привет")} />
          {waiting > 0 && (
            <p className="-mt-2 text-center text-small text-muted-foreground">
              {t("Ещё в очереди: {n}", { n: waiting })}
            </p>
          )}
          <DialogFooter>
            <Button variant="secondary" onClick={() => onAdd("")}>
              {t("Без макроса")}
            </Button>
            <Button type="submit">{t("Добавить")}</Button>
          </DialogFooter>
        </form>
      </DialogContent>
    </Dialog>
  );
}
