/*
 * A dashed button that turns into a small form for naming a new emoji pack. One state, `name`,
 * decides which of the two is shown; after a pack is made, the shared packs are loaded again, and
 * the new one reaches the picker through their store.
 */
import { Plus } from "lucide-react";
import { useState } from "react";
import { Button, IconButton, Input, MaskIcon, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { api } from "@/server/api";
import { reloadEmojiPacks } from "./packs";

const LONGEST_NAME = 100;

/** Makes a pack for the user's own pictures. */
export function PackCreator() {
  const t = useT();
  // Null shows the button, a string shows the form; "" is therefore an open form with nothing
  // typed yet.
  const [name, setName] = useState<string | null>(null);
  const [isBusy, run] = useBusy();
  if (name === null) {
    return (
      <button
        type="button"
        onClick={() => setName("")}
        className="press my-1 flex min-h-10 w-full items-center justify-center gap-2 rounded-input border border-dashed border-ink/30 px-3 text-small font-medium text-muted-foreground hover:bg-ink/6"
      >
        <Plus size={16} />
        {t("Набор своих эмодзи")}
      </button>
    );
  }
  const create = async () => {
    await api.createStickerPack(name.trim(), undefined, true, "emoji");
    // Reached only when the pack was made; a failed request skips it, so the form stays open with
    // the typed name.
    setName(null);
    // Not awaited: the form needn't stay busy while the packs load.
    void reloadEmojiPacks();
  };
  return (
    <form
      className="my-1 flex items-center gap-1.5"
      onSubmit={(event) => {
        event.preventDefault();
        // A name of spaces alone sends nothing.
        if (name.trim()) void run(create);
      }}
    >
      <Input
        autoFocus
        value={name}
        maxLength={LONGEST_NAME}
        onChange={({ target }) => setName(target.value)}
        onKeyDown={(event) => {
          if (event.key !== "Escape") return;
          event.stopPropagation();
          setName(null);
        }}
        placeholder={t("Название набора эмодзи")}
        aria-label={t("Название набора эмодзи")}
        className="min-w-0 flex-1 px-3"
      />
      <Button type="submit" size="small" busy={isBusy}>
        {t("Создать")}
      </Button>
      <IconButton label={t("Отмена")} onClick={() => setName(null)} className="size-8 text-muted-foreground">
        <MaskIcon name="close" size={16} />
      </IconButton>
    </form>
  );
}
