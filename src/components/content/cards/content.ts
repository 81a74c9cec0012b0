import { countItems } from "@/components/stickers/packs";
import { countSounds, tellSoundsChanged } from "@/components/stickers/sounds";
import { translate } from "@/platform/i18n";
import type { ContentLinkRef } from "@/platform/markup";
import { api } from "@/server/api";
import { isOwnPack, tellPacksChanged } from "@/stores/stickers";
import { installTheme, normalizeTheme } from "@/stores/theme";

/** A pack or a theme as its card shows it. */
export interface ContentCard {
  title: string;
  subtitle: string;
  /** The file of a sticker, or a picture. */
  cover: string | null;
  /** The user has it. */
  added: boolean;
  /** Made by the user, or there for everybody. */
  mine: boolean;
  /** For adults, and the user hasn't asked for such packs: the server would refuse to add it. */
  isLocked?: boolean;
}

interface Kind {
  /** Before the id in the address of its page. */
  path: string;
  load: (id: string) => Promise<ContentCard>;
  add: (id: string) => Promise<unknown>;
  addedText: () => string;
}

const isAdded = () => translate("Добавлено");

const sounds: Kind = {
  path: "/sp/",
  async load(id) {
    const pack = await api.getSoundPack(id);
    const mine = Boolean(pack.mine || pack.is_default);
    return {
      title: pack.name,
      subtitle: `${translate("Пак звуков")} · ${countSounds(pack)}`,
      cover: pack.cover_url ?? null,
      added: Boolean(pack.added) || mine,
      mine,
      isLocked: pack.adult_locked,
    };
  },
  async add(id) {
    await api.addSoundPack(id);
    tellSoundsChanged();
  },
  addedText: isAdded,
};

const stickers: Kind = {
  path: "/stp/",
  async load(id) {
    const [pack, [first]] = await Promise.all([api.getStickerPack(id), api.getStickers(id).catch(() => [])]);
    const mine = isOwnPack(pack);
    const kind = translate(pack.kind === "emoji" ? "Набор эмодзи" : "Стикерпак");
    return {
      title: pack.name,
      subtitle: `${kind} · ${countItems(pack)}`,
      cover: first?.file_url ?? null,
      added: Boolean(pack.is_saved) || mine,
      mine,
      isLocked: pack.adult_locked,
    };
  },
  async add(id) {
    await api.saveStickerPack(id);
    tellPacksChanged(id);
  },
  addedText: isAdded,
};

const themes: Kind = {
  path: "/t/",
  async load(id) {
    const { name, author, installed, mine } = normalizeTheme(await api.getTheme(id));
    const subtitle = author ? translate("Тема · автор {author}", { author }) : translate("Тема оформления");
    return { title: name, subtitle, cover: null, added: installed || mine, mine };
  },
  add: installTheme,
  addedText: () => translate("Тема установлена и включена"),
};

export const CONTENT_KINDS: Record<ContentLinkRef["kind"], Kind> = {
  sound: sounds,
  sticker: stickers,
  theme: themes,
};
