import { askConfirm } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { cutText } from "@/platform/text";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import { type EmojiPack, type EmojiPackItem, emojiPacks, trailingEmoji } from "@/stores/stickers";
import { reloadEmojiPacks } from "./packs";

const LONGEST_BINDING = 16;

/** What one does with a custom emoji of one's own. */
interface EmojiEdit {
  /** "bind" asks for the standard emoji that it stands for. */
  mode: "edit" | "bind";
  pack: EmojiPack;
  item: EmojiPackItem;
  binding: string;
}

/** Whether a binding can be saved: one standard emoji, or none. */
export const isBinding = (text: string): boolean => text === "" || trailingEmoji(text) === text;

/** The custom emoji that is being changed, for as long as the panel is open. */
export class EmojiEditing {
  readonly edit = createStore<EmojiEdit | null>(null);

  open(id: string): void {
    const pack = emojiPacks.get().find(({ items }) => items.some((item) => item.id === id));
    const item = pack?.items.find((known) => known.id === id);
    if (pack?.mine && item) this.edit.set({ mode: "edit", pack, item, binding: item.emoji });
  }
  close = (): void => this.edit.set(null);
  bind = (): void => this.edit.set((held) => held && { ...held, mode: "bind" });
  write = (text: string): void =>
    this.edit.set((held) => held && { ...held, binding: cutText(text, LONGEST_BINDING) });

  save = async (): Promise<void> => {
    const held = this.edit.get();
    if (!held) return;
    const emoji = held.binding.trim();
    if (!isBinding(emoji)) {
      toast.error(translate("Нужен один обычный эмодзи"));
      return;
    }
    try {
      await api.updateSticker(held.item.id, { emoji: emoji || null });
    } catch (error) {
      toastFailure(error, "Не получилось");
      return;
    }
    toast.success(
      emoji
        ? translate("Привязан к {emoji} — наберёте его, и свой всплывёт подсказкой", { emoji })
        : translate("Привязка снята"),
    );
    // another one may be open by now
    this.edit.set((now) => (now?.item.id === held.item.id ? null : now));
    await reloadEmojiPacks();
  };

  remove = async (): Promise<void> => {
    const held = this.edit.get();
    if (!held) return;
    this.close();
    const { name } = held.pack;
    const question = translate(
      "Удалить этот эмодзи из набора «{name}»? В отправленных сообщениях он останется.",
      {
        name,
      },
    );
    if (!(await askConfirm(question, { ok: translate("Удалить") }))) return;
    try {
      await api.deleteSticker(held.item.id);
    } catch (error) {
      toastFailure(error, "Не получилось");
      return;
    }
    await reloadEmojiPacks();
  };
}
