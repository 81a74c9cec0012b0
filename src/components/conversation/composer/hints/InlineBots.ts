import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { InlineResult } from "@/server/api/records";

const START_DELAY_MS = 450;
const ANSWER_LIMIT_MS = 12_000;
const QUERY = /^@([a-z0-9_]{2,32})\s+(\S[\s\S]{0,255})$/i;

export interface InlineQuery {
  bot: string;
  query: string;
  /** null until the bot has answered. */
  results: readonly InlineResult[] | null;
  /** null until the server has taken the query. */
  queryId: string | null;
  error: string | null;
}

interface InlineAnswer {
  query_id: string;
  results: readonly unknown[];
}

/** Something to show and to choose by. */
const isResult = (value: unknown): value is InlineResult =>
  typeof value === "object" && value !== null && "id" in value && "title" in value;

/** What the text asks of which bot; null when it isn't a question to one. */
function parseInlineQuery(text: string): { bot: string; query: string } | null {
  const [, bot, query] = QUERY.exec(text) ?? [];
  return bot && query ? { bot, query: query.trim() } : null;
}

/** Whether somebody's name is written, or begun: it may have blanks in it, as a question to a bot does. */
function beginsWithMention(text: string, members: readonly string[]): boolean {
  const written = text.slice(1).toLowerCase();
  return members.some((member) => {
    const name = member.toLowerCase();
    return name.startsWith(written) || (written.startsWith(name) && /^\s/.test(written.slice(name.length)));
  });
}

/** Asks bots while one types "@bot words", and keeps what they answer. */
export class InlineBots {
  readonly inlineQueryState = createStore<InlineQuery | null>(null);
  /** Answers by query id: they may come before the reply that tells the id of our query. */
  readonly #early = new Map<string, InlineAnswer>();
  #stopStarting = () => {};
  #stopWaiting = () => {};

  constructor(private readonly chatId: string) {}

  /** `members` are the names of people in the chat: these are mentions and no bots. */
  updateInlineQuery(text: string, members: readonly string[]): void {
    const wanted = parseInlineQuery(text);
    if (!wanted || beginsWithMention(text, members)) {
      this.clear();
      return;
    }
    const held = this.inlineQueryState.get();
    const isSame = held?.bot === wanted.bot && held.query === wanted.query;
    if (isSame && !held.error) return;
    this.clear();
    this.inlineQueryState.set({ ...wanted, results: null, queryId: null, error: null });
    this.#stopStarting = after(START_DELAY_MS, () => void this.#ask());
  }

  receive = (answer: InlineAnswer): void => {
    const held = this.inlineQueryState.get();
    if (!held) return;
    if (held.queryId !== answer.query_id) {
      this.#early.set(answer.query_id, answer);
      return;
    }
    this.#stopWaiting();
    const results = Array.isArray(answer.results) ? answer.results : [];
    this.inlineQueryState.set({ ...held, results: results.filter(isResult), error: null });
  };

  clear(): void {
    this.#stopStarting();
    this.#stopWaiting();
    this.#early.clear();
    this.inlineQueryState.set(null);
  }

  async #ask(): Promise<void> {
    const asked = this.inlineQueryState.get();
    if (!asked) return;
    const { bot, query } = asked;
    try {
      const { query_id: queryId } = await api.inlineQuery(bot, query, this.chatId);
      if (this.inlineQueryState.get() !== asked) return; // something else is asked by now
      if (!queryId) throw new Error(translate("Бот не отвечает"));
      this.inlineQueryState.set({ ...asked, queryId });
      const early = this.#early.get(queryId);
      if (early) this.receive(early);
      else
        this.#stopWaiting = after(ANSWER_LIMIT_MS, () =>
          this.#fail(translate("@{bot} не отвечает", { bot })),
        );
    } catch (error) {
      if (this.inlineQueryState.get() === asked)
        this.#fail((error as Error).message || translate("Бот не отвечает"));
    }
  }

  #fail(error: string): void {
    this.inlineQueryState.set((held) => held && { ...held, error });
  }
}
