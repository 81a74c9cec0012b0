/*
 * Draws one pack: a title with share and remove buttons, then a grid of its emoji, and for the
 * user's own packs a cell that adds more. The emoji cells have no click handlers; they carry
 * `data-custom` and `data-id` for the watcher around the list, which tells a tap from a hold.
 * Adding is left to the parent through `onAdd`, while the progress comes back through the shared
 * `emojiUpload` store.
 */
import { Plus, Trash2 } from "lucide-react";
import { AnimatedEmoji } from "@/components/content/emoji";
import { classes, IconButton, MaskIcon } from "@/components/kit";
import { CustomEmoji } from "@/components/stickers/animated";
import { removePack, sharePack } from "@/components/stickers/packs";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { EmojiPack } from "@/stores/stickers";
import { emojiUpload, reloadEmojiPacks } from "./packs";

/**
 * Shared by the emoji cells and the add cell, so that both keep the same size. `relative` holds
 * the small badge with the bound emoji in the corner of its own cell.
 */
const CELL = "press relative grid h-10 place-items-center rounded-[10px]";

interface PackSectionProps {
  pack: EmojiPack;
  columns: number;
  /** Id of the custom emoji that is being changed. */
  editedId: string | undefined;
  /**
   * Called for the user's own packs only, as no other pack has the add cell.
   */
  onAdd: () => void;
}

/** One pack of custom emoji; the area around it hears which of them is pressed. */
export function PackSection({ pack, columns, editedId, onAdd }: PackSectionProps) {
  const t = useT();
  // One upload runs at a time for all packs, so any upload disables the add cell of every own
  // pack. The count shows only in the pack being filled: with 2 of 5 files handled it reads "2/5",
  // and files that failed count as handled too.
  const upload = useStore(emojiUpload);
  const { id, name, mine, items } = pack;
  const remove = async () => {
    const question = t(
      "Удалить набор «{name}» у всех, кто его сохранил? Отправленные эмодзи в сообщениях останутся.",
      { name },
    );
    // The packs are loaded again only when `removePack` reports success; otherwise the list stays
    // as it is. `isOwn` tells it whether the pack is the user's own or a saved one.
    if (await removePack({ id, name, isOwn: mine }, question)) await reloadEmojiPacks();
  };
  // `data-section` holds the pack id, the same string that the pack's tab passes to `jump`.
  return (
    <section data-section={id}>
      <header className="flex items-center">
        <h3 className="min-w-0 flex-1 truncate px-1.5 text-small font-medium text-muted-foreground">
          {name}
        </h3>
        <IconButton
          label={t("Поделиться")}
          onClick={() => void sharePack({ id, name, kind: "emoji" })}
          className="size-8 text-muted-foreground"
        >
          <MaskIcon name="share" size={[12, 14]} />
        </IconButton>
        <IconButton
          label={mine ? t("Удалить набор") : t("Убрать из моих")}
          onClick={() => void remove()}
          className="size-8 text-muted-foreground"
        >
          {mine ? <Trash2 size={15} /> : <MaskIcon name="close" size={15} />}
        </IconButton>
      </header>
      <div className="grid" style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
        {items.map((item) => (
          <button
            key={item.id}
            type="button"
            data-custom
            data-id={item.id}
            title={item.emoji}
            aria-label={item.emoji || t("Свой эмодзи")}
            className={classes(
              CELL,
              "hover:bg-ink/8",
              item.id === editedId && "ring-2 ring-primary ring-inset",
            )}
          >
            <CustomEmoji
              url={item.file_url}
              alt={item.emoji}
              repaint={item.repaint}
              loop={false}
              className="block size-7 object-contain"
            />
            {mine && item.emoji && (
              <span aria-hidden className="absolute right-0.5 bottom-0.5 leading-none">
                <AnimatedEmoji emoji={item.emoji} size={10} />
              </span>
            )}
          </button>
        ))}
        {mine && (
          <button
            type="button"
            title={t("Добавить эмодзи")}
            aria-label={t("Добавить эмодзи")}
            disabled={upload !== null}
            onClick={onAdd}
            className={classes(
              CELL,
              "figures border border-dashed border-ink/30 text-tiny text-muted-foreground hover:bg-ink/6 disabled:opacity-60",
            )}
          >
            {upload?.packId === id ? `${upload.done}/${upload.total}` : <Plus size={17} />}
          </button>
        )}
      </div>
      {mine && items.length === 0 && (
        <p className="px-1.5 pt-1.5 pb-2 text-small text-muted-foreground">
          {t(
            "Добавьте картинки — PNG, JPG или WebP. Долгое нажатие или правый клик по своему эмодзи — привязать к обычному (наберёте его — свой всплывёт подсказкой) или удалить.",
          )}
        </p>
      )}
    </section>
  );
}
