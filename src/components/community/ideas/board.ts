import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Idea, IdeaAction, IdeaReply } from "@/server/api/records";
import type { IdeaTabId } from "./tabs";

const PAGE_SIZE = 20;

interface BoardState {
  /** In the tab's order; null until the first page has come. */
  ideas: readonly Idea[] | null;
  page: number;
  pages: number;
  /** Of the whole tab. */
  count: number;
  isAdmin: boolean;
  vibe: number | null;
  isLoading: boolean;
  /** The one idea with which something is being done, on whatever tab, and the vote if it is one. */
  busy: { id: string; vote?: 1 | -1 } | null;
  /** Rises with every look for new transcripts, also one that found nothing. */
  looks: number;
}

const EMPTY = { ideas: null, page: 1, pages: 1, count: 0 };

/** Whose recording is still being written down. */
const isPending = ({ voice, text, transcript }: Idea): boolean =>
  voice !== undefined && !text && transcript === "pending";

/** Adds the vote that is still being sent, unless the record has it already. */
function withVote(idea: Idea, vote: 1 | -1): Idea {
  if (idea.my_vote) return idea;
  return vote === 1
    ? { ...idea, my_vote: vote, likes: idea.likes + 1 }
    : { ...idea, my_vote: vote, dislikes: idea.dislikes + 1 };
}

/** The ideas of one tab at a time, and what the user does with them. */
export class IdeaBoard {
  readonly state = createStore<BoardState>({
    ...EMPTY,
    isAdmin: false,
    vibe: null,
    isLoading: true,
    busy: null,
    looks: 0,
  });
  #tab: IdeaTabId = "top";
  #request = 0;

  #change(fields: Partial<BoardState>): void {
    this.state.set((now) => ({ ...now, ...fields }));
  }

  open(tab: IdeaTabId): void {
    this.#tab = tab;
    this.#change(EMPTY);
    void this.load(1);
  }

  /** Drops answers that are still to come: they would show the ideas of another tab. */
  close(): void {
    this.#request += 1;
  }

  async load(page: number): Promise<void> {
    this.#request += 1;
    const request = this.#request;
    this.#change({ isLoading: true });
    try {
      const reply = await api.getIdeas(this.#tab, page, PAGE_SIZE);
      if (request !== this.#request) return;
      const items = reply.items ?? [];
      const known = page === 1 ? null : this.state.get().ideas;
      const ids = new Set(known?.map(({ id }) => id));
      const ideas = known ? [...known, ...items.filter(({ id }) => !ids.has(id))] : items;
      const { pages = 1, count = ideas.length, is_admin, my_vibe = null } = reply;
      const isAdmin = is_admin === true;
      this.#change({
        ideas,
        page: reply.page ?? page,
        pages,
        count,
        isAdmin,
        vibe: my_vibe,
        isLoading: false,
      });
    } catch {
      if (request !== this.#request) return;
      this.#change({ isLoading: false });
      toast.error(translate("Не удалось загрузить идеи"));
    }
  }

  /** Pages are counted from the top, and ideas that left the list moved the rest up. */
  loadMore = (): Promise<void> =>
    this.load(Math.floor((this.state.get().ideas?.length ?? 0) / PAGE_SIZE) + 1);

  hasPending = ({ ideas } = this.state.get()): boolean => ideas?.some(isPending) === true;

  /** Loads only the page with a recording that lacks its text: a whole new list would move what is being read. */
  async lookForTranscripts(): Promise<void> {
    const { ideas: asked, isLoading } = this.state.get();
    const at = asked?.findIndex(isPending) ?? -1;
    if (!asked || at < 0 || isLoading) return;
    const reply = await api.getIdeas(this.#tab, Math.floor(at / PAGE_SIZE) + 1, PAGE_SIZE).catch(() => null);
    const fresh = new Map(reply?.items?.map((idea) => [idea.id, idea]));
    // an idea that changed since the request is newer than the answer
    const renew = (idea: Idea) => (asked.includes(idea) ? (fresh.get(idea.id) ?? idea) : idea);
    this.state.set((now) => ({
      ...now,
      ideas: now.ideas?.map(renew) ?? null,
      looks: now.looks + 1,
    }));
  }

  /** The record with the running vote laid over it. */
  shown(idea: Idea, { busy } = this.state.get()): Idea {
    return busy?.vote && busy.id === idea.id ? withVote(idea, busy.vote) : idea;
  }

  async voteIdea(idea: Idea, vote: 1 | -1): Promise<void> {
    if (idea.mine || idea.my_vote) return;
    await this.#act(idea, "vote", vote, ({ idea: counted, my_vibe }) => {
      this.#replace(counted ?? withVote(idea, vote));
      if (typeof my_vibe === "number") this.#change({ vibe: my_vibe });
      toast.success(translate("+5 к вайбометру"));
    });
  }

  async markIdea(idea: Idea, action: "done" | "hide"): Promise<void> {
    await this.#act(idea, action, undefined, ({ idea: marked }) => {
      const isDone = marked?.status === "done";
      const isGone =
        action === "hide" || (this.#tab === "top" && isDone) || (this.#tab === "done" && !isDone);
      if (isGone) this.#drop(idea.id);
      else if (marked) this.#replace(marked);
      const text = isDone ? "Отмечено: реализовано" : "Отметка снята";
      toast.success(translate(action === "hide" ? "Идея убрана" : text));
    });
  }

  async reportIdea(idea: Idea): Promise<void> {
    await this.#act(idea, "report", undefined, () => toast.success(translate("Жалоба отправлена — спасибо")));
  }

  async #act(
    { id }: Idea,
    action: IdeaAction,
    vote: 1 | -1 | undefined,
    then: (reply: Partial<IdeaReply>) => void,
  ): Promise<void> {
    if (this.state.get().busy) return;
    this.#change({ busy: { id, vote } });
    try {
      then(await api.ideaAction(id, action, vote));
    } catch (error) {
      toastFailure(error, "Не получилось");
    } finally {
      this.#change({ busy: null });
    }
  }

  #replace(next: Idea): void {
    const ideas = this.state.get().ideas?.map((idea) => (idea.id === next.id ? next : idea));
    if (ideas) this.#change({ ideas });
  }

  #drop(id: string): void {
    const { ideas, count } = this.state.get();
    if (!ideas?.some((idea) => idea.id === id)) return;
    this.#change({ ideas: ideas.filter((idea) => idea.id !== id), count: Math.max(0, count - 1) });
  }
}
