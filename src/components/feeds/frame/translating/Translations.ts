import type { PostTranslationView } from "@/components/feeds/card";
import type { ShownPosts } from "@/components/feeds/placing";
import { Cleanup } from "@/platform/cleanup";
import { currentLanguage } from "@/platform/i18n";
import { createStore, useStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Post, WallState } from "@/server/api/records";
import { wallState } from "@/stores/chats";
import { authorOf, type Row } from "@/stores/conversation";
import type { Feed } from "@/stores/feeds";
import { ownProfile } from "@/stores/profile";
import { guessScriptLanguage } from "./script";

/** Posts for which the reader has chosen otherwise than the Wall's settings say, by id. */
interface Wishes {
  translated: ReadonlySet<string>;
  original: ReadonlySet<string>;
}

const isAutomatic = (wall: WallState | null): boolean =>
  wall?.translate === true && wall.translate_available !== false;

const having = (ids: ReadonlySet<string>, id: string, isIn: boolean): ReadonlySet<string> => {
  const next = new Set(ids);
  if (isIn) next.add(id);
  else next.delete(id);
  return next;
};

/** The Wall's posts in the reader's language: by themselves where the Wall's settings say so, else on request. */
export class Translations {
  readonly #wishes = createStore<Wishes>({ translated: new Set(), original: new Set() });
  /** Posts whose translation was requested: a failed one isn't requested by itself again. */
  readonly #requested = new Set<string>();
  #isFollowed = false;
  #isAtWork = false;

  constructor(
    private readonly feed: Feed,
    private readonly shown: ShownPosts,
  ) {}

  /** Hook: null when there is no translation to offer. */
  useTranslation = (post: Post): PostTranslationView | null => {
    useStore(this.#wishes);
    useStore(wallState, isAutomatic);
    return this.translationView(post);
  };

  translationView({ id, content, translations }: Post): PostTranslationView | null {
    const text = translations?.[currentLanguage()];
    const { translated, original } = this.#wishes.get();
    const isOffered = (this.feed.isWall && isAutomatic(wallState.get())) || translated.has(id);
    return text && text !== content && isOffered ? { text, isShown: !original.has(id) } : null;
  }

  /** Switches between the text and its translation, which is requested if there is none yet. */
  async toggleTranslationShown(key: string): Promise<void> {
    const post = this.feed.posts.list.get()?.byKey.get(key);
    if (!post) return;
    const shown = this.translationView(post);
    if (shown) {
      this.#wish(post.id, { original: shown.isShown });
      return;
    }
    const held = post.translations?.[currentLanguage()];
    if (!held || held === post.content) {
      try {
        await this.#translatePost(post);
      } catch (error) {
        toastFailure(error, "Не удалось перевести");
        return;
      }
    }
    this.#wish(post.id, { translated: true, original: false });
  }

  /** Translates what the reader wouldn't understand, the newest first, until undone. */
  follow(): () => void {
    if (!this.feed.isWall) return () => {};
    this.#isFollowed = true;
    const goOn = () => void this.#translateAll();
    const cleanup = new Cleanup();
    cleanup.add(() => {
      this.#isFollowed = false;
    });
    cleanup.add(this.shown.subscribe(goOn));
    cleanup.add(wallState.subscribe(goOn));
    goOn();
    return () => cleanup.run();
  }

  /** Translates one post at a time, the newest first. */
  async #translateAll(): Promise<void> {
    if (this.#isAtWork) return;
    this.#isAtWork = true;
    while (this.#isFollowed && isAutomatic(wallState.get())) {
      const post = this.shown.posts().findLast(this.#isForeign);
      if (!post) break;
      await this.#translatePost(post).catch(() => {}); // the reader can still ask for it by hand
    }
    this.#isAtWork = false;
  }

  #isForeign = (post: Row): boolean => {
    const { id, content, delivery, translations } = post;
    const language = currentLanguage();
    if (delivery || !content?.trim() || translations?.[language] || this.#requested.has(id)) return false;
    const written = guessScriptLanguage(content);
    return written !== "" && written !== language && authorOf(post) !== ownProfile.get()?.id;
  };

  async #translatePost({ id, _key }: Row): Promise<void> {
    this.#requested.add(id);
    const { translations } = await api.translateMessage(id, currentLanguage());
    if (translations) this.feed.posts.change(_key, (row) => ({ ...row, translations }));
  }

  #wish(id: string, wish: { translated?: boolean; original?: boolean }): void {
    this.#wishes.set(({ translated, original }) => ({
      translated: wish.translated === undefined ? translated : having(translated, id, wish.translated),
      original: wish.original === undefined ? original : having(original, id, wish.original),
    }));
  }
}
