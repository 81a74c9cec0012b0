/*
 * Shows the page of ideas: a card for sending one, the tabs, the list and a button for more. The
 * address holds the open tab, and an `IdeaBoard` made once per mount holds the list; effects open
 * the board for the tab and keep looking for missing transcripts. Cards get the board itself and
 * act on it directly, and each change of its state renders the page anew.
 */
import { Sparkles } from "lucide-react";
import { useEffect, useState } from "react";
import { useSearchParams } from "react-router";
import { Button, Chip, SettingsPage } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { IdeaBoard } from "./board";
import { IdeaCard } from "./IdeaCard";
import { SubmitCard } from "./SubmitCard";
import { ideaTabs, tabOf } from "./tabs";

/**
 * The pause before the board looks again for words that are still being transcribed.
 */
const TRANSCRIPT_MS = 6000;

/** People suggest what to make better, and vote for what others suggested. */
export default function ProfileIdeas() {
  const t = useT();
  const [query, setQuery] = useSearchParams();
  // `tabOf` also gets null, when the address names no tab.
  const tab = tabOf(query.get("tab"));
  // Passed as a function, so that later renders don't construct further boards.
  const [board] = useState(() => new IdeaBoard());
  const state = useStore(board.state);
  const { ideas, count, isAdmin, isLoading, busy, looks, vibe } = state;

  // On a change of tab the board is closed for the old one, then opened for the new one. The same
  // board is used again, so `open` has to work after `close`.
  useEffect(() => {
    board.open(tab.id);
    return () => board.close();
  }, [board, tab.id]);
  // False during a load, so no look starts beside it. While it is true one timer runs at a time: a
  // change of `ideas` or `looks` cancels it and starts the full pause over, which also brings the
  // next look when the last one found nothing.
  const isWaiting = !isLoading && board.hasPending(state);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the list begins the waiting anew
  useEffect(
    () => (isWaiting ? after(TRANSCRIPT_MS, () => void board.lookForTranscripts()) : undefined),
    [board, isWaiting, ideas, looks],
  );

  // Replaces the history entry, so going back leaves the page instead of walking through the tabs.
  const choose = (id: string) => setQuery({ tab: id }, { replace: true });
  // A sent idea belongs in "new" and in "mine". Choosing the open tab again would not rerun the
  // effect, so these two reload the first page themselves; from any other tab the switch to "mine"
  // does the loading.
  const showSent = () => {
    if (tab.id === "new" || tab.id === "mine") void board.load(1);
    else choose("mine");
  };

  // Without a list there is either a load under way or the button to try again; an empty list
  // shows the tab's own text. The button for more needs both a further page and a count above what
  // is shown: 20 of 45 ideas on page 1 of 3 gives "Показать ещё (25)". Only null hides the score
  // at the top, so a 0 is shown.
  return (
    <SettingsPage
      title={t("Долгий ящик")}
      className="gap-4"
      right={
        vibe !== null && (
          <span
            title={t("Ваш вайбометр")}
            className="figures inline-flex min-w-10 items-center justify-end gap-1 pr-2 text-row font-semibold text-primary"
          >
            <Sparkles size={17} aria-hidden />
            <span className="sr-only">{t("Ваш вайбометр")}</span>
            {vibe}
          </span>
        )
      }
    >
      <SubmitCard onSent={showSent} />
      <div role="tablist" className="-mx-4 flex gap-2 overflow-x-auto px-4 py-1 [scrollbar-width:none]">
        {ideaTabs.map(({ id, label }) => (
          <Chip
            key={id}
            role="tab"
            aria-selected={id === tab.id}
            chosen={id === tab.id}
            onClick={() => choose(id)}
          >
            {t(label)}
          </Chip>
        ))}
      </div>
      {!ideas && !isLoading && (
        <Button variant="secondary" onClick={() => void board.load(1)}>
          {t("Повторить")}
        </Button>
      )}
      {(ideas ? ideas.length === 0 : isLoading) && (
        <p role="status" className="px-4 py-10 text-center text-row text-muted-foreground">
          {t(ideas ? tab.empty : "Загружаю…")}
        </p>
      )}
      {ideas?.map((idea, index) => (
        <IdeaCard
          key={idea.id}
          idea={board.shown(idea, state)}
          board={board}
          isAdmin={isAdmin}
          isBusy={busy?.id === idea.id}
          place={tab.id === "top" ? index + 1 : undefined}
        />
      ))}
      {ideas && state.page < state.pages && count > ideas.length && (
        <Button variant="secondary" disabled={isLoading} onClick={() => void board.loadMore()}>
          {isLoading ? t("Загружаю…") : t("Показать ещё ({n})", { n: count - ideas.length })}
        </Button>
      )}
    </SettingsPage>
  );
}
