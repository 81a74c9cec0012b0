import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Message } from "@/server/api/records";
import { rememberSignedUrls } from "@/server/media";
import type { ChatMediaTab } from "./tabs";

/** Pause after a failure: else every scroll event would ask again. */
const RETRY_AFTER_MS = 3000;

interface Loaded {
  /** Newest first. */
  rows: readonly Message[];
  hasMore: boolean;
}

interface MediaState {
  pages: Partial<Record<ChatMediaTab, Loaded>>;
  /** How much there is of each kind in the whole chat. */
  counts: Partial<Record<ChatMediaTab, number>>;
  isLoading: boolean;
}

/** What has been loaded of one chat's media while its gallery is open. One request runs at a time. */
export class MediaPages {
  readonly state = createStore<MediaState>({ pages: {}, counts: {}, isLoading: false });
  #wanted: ChatMediaTab | null = null;
  #failedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly chatId: string) {}

  /** A tab comes to the front: its first page is loaded unless it is there. */
  show(tab: ChatMediaTab): void {
    this.#wanted = tab;
    if (!this.state.get().pages[tab]) void this.#load(tab);
  }

  /** The list's end is near. */
  loadMore(tab: ChatMediaTab): void {
    const page = this.state.get().pages[tab];
    if (page?.hasMore && performance.now() - this.#failedAt > RETRY_AFTER_MS) void this.#load(tab, page);
  }

  async #load(tab: ChatMediaTab, before?: Loaded): Promise<void> {
    if (this.state.get().isLoading) return;
    this.state.set((state) => ({ ...state, isLoading: true }));
    try {
      const reply = await api.getChatMedia(this.chatId, tab, before?.rows.at(-1)?.created_at);
      for (const { signed } of reply.results) rememberSignedUrls(signed);
      const loaded: Loaded = {
        rows: [...(before?.rows ?? []), ...reply.results],
        // an empty page that promises more would be asked for again and again
        hasMore: reply.has_more && reply.results.length > 0,
      };
      this.state.set(({ pages, counts }) => ({
        pages: { ...pages, [tab]: loaded },
        counts: reply.counts ?? counts,
        isLoading: false,
      }));
    } catch {
      this.#failedAt = performance.now();
      this.state.set((state) => ({ ...state, isLoading: false }));
      toast.error(translate("Не удалось загрузить"), { id: "chat-media" });
    }
    // another tab was chosen while this one was loading
    if (this.#wanted && this.#wanted !== tab) this.show(this.#wanted);
  }
}
