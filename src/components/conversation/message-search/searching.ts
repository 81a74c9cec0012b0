import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { ApiError, api } from "@/server/api";
import type { MessageSearchHit } from "@/server/api/records";

export const SHORTEST_QUERY = 2;
/** People type several letters a second: only a pause is worth a request. */
const DELAY_MS = 350;

export interface FoundMessages {
  hits: readonly MessageSearchHit[];
  hasMore: boolean;
  loading: boolean;
  error: string | null;
}

const NOTHING: FoundMessages = { hits: [], hasMore: false, loading: false, error: null };

/** One place to search: all chats, or the one given. */
export function createMessageSearch(chatId?: string) {
  const found = createStore(NOTHING);
  let query = "";
  /** Rises with every question: answers to earlier ones, first pages or later, change nothing. */
  let question = 0;

  const load = async (before?: string) => {
    const { items, has_more } = await api.searchMessages(query, { chat: chatId, before });
    return { items: items ?? [], hasMore: has_more === true };
  };

  const loadFirst = async () => {
    const own = question;
    let next: FoundMessages;
    try {
      const { items, hasMore } = await load();
      next = { ...NOTHING, hits: items, hasMore };
    } catch (error) {
      const said = error instanceof ApiError && error.message;
      next = { ...NOTHING, error: said || translate("Поиск сейчас недоступен") };
    }
    if (own === question) found.set(next);
  };

  return {
    found,

    /** Searches after a pause; gives the undo, which every further question calls first. */
    ask(text: string): () => void {
      query = text;
      question += 1;
      if (text.length < SHORTEST_QUERY) {
        found.set(NOTHING);
        return () => {};
      }
      found.set((shown) => ({ ...shown, loading: true }));
      const stopWaiting = after(DELAY_MS, loadFirst);
      return () => {
        question += 1;
        stopWaiting();
      };
    },

    /** Adds the next page to what is shown. */
    async more(): Promise<void> {
      const { hits, loading } = found.get();
      const last = hits.at(-1);
      if (!last || loading) return;
      const own = question;
      found.set((shown) => ({ ...shown, loading: true }));
      const page = await load(last.created_at).catch(() => null);
      if (own !== question) return;
      found.set((shown) => {
        if (!page) return { ...shown, loading: false };
        const known = new Set(shown.hits.map(({ id }) => id));
        const added = page.items.filter(({ id }) => !known.has(id));
        return { ...shown, hits: [...shown.hits, ...added], hasMore: page.hasMore, loading: false };
      });
    },
  };
}
