/*
 * Draws a poll whose state its owner holds: a tap on an option sends a vote, and the poll in the
 * server's reply goes up through onChange, to come back as a prop. Before the vote the options are
 * ballots; afterwards, in an open poll, they open the sheet of voters, and in an anonymous one
 * they are disabled. One request runs at a time, since the sending state disables the buttons that
 * vote or retract.
 */
import { Check, Users } from "lucide-react";
import { type ReactNode, useState } from "react";
import { classes, Spinner } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { lazySheet } from "@/platform/lazy";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Poll, PollOption } from "@/server/api/records";
import type { PollVotersSheetProps } from "./PollVotersSheet";

/**
 * Imported dynamically: a poll whose voters nobody looks up needn't fetch the sheet's code.
 */
const PollVotersSheet = lazySheet<PollVotersSheetProps>(() => import("./PollVotersSheet"));

/** Halves go up; together they needn't make 100. */
export const percentOf = ({ votes = 0 }: PollOption, { results, total }: Poll): number =>
  results && total > 0 ? Math.round((votes * 100) / total) : 0;

interface PollBlockProps {
  postId: string;
  question: ReactNode;
  poll: Poll;
  /**
   * Takes the poll after a vote or its withdrawal; what is drawn changes once the owner passes it
   * back.
   */
  onChange: (poll: Poll) => void;
  openProfile?: (userId: string) => void;
}

/** A question with answers to choose from; who has voted sees what the others chose. */
export function PollBlock({ postId, question, poll, onChange, openProfile }: PollBlockProps) {
  /** The option that is being voted for, or "retract". */
  const [sending, setSending] = useState<string | null>(null);
  // The option whose voters the sheet lists; null while it is closed.
  const [shown, setShown] = useState<PollOption | null>(null);
  const { options, voted, anonymous, results, total } = poll;
  const hasVoted = voted.length > 0;

  // Runs a vote or its withdrawal. `what` names the button that waits, so the spinner stands at
  // the chosen option; with "retract" the buttons are merely disabled.
  const send = async (what: string, ask: () => Promise<{ poll?: Poll }>) => {
    setSending(what);
    try {
      const { poll: next } = await ask();
      // A reply without a poll leaves the shown one as it is.
      if (next) onChange(next);
    } catch (error) {
      toastFailure(error, "Не удалось проголосовать");
    } finally {
      // Also after a failure, or the buttons would stay disabled.
      setSending(null);
    }
  };
  // The same tap means two things: a vote before one has voted, a look at the voters after it. To
  // choose anew, the vote must be withdrawn first.
  const choose = (option: PollOption) => {
    if (hasVoted) setShown(option);
    else void send(option.id, () => api.votePoll(postId, option.id));
  };
  return (
    <section className="flex flex-col gap-2">
      {question}
      <p className="text-small text-muted-foreground">
        {translate(anonymous ? "Анонимный опрос" : "Открытый опрос")}
      </p>
      {options.map((option) => {
        const isChosen = voted.includes(option.id);
        // Of 3 votes, 2 give 67 and 1 gives 33; it is 0 while the poll has no results to show.
        const percent = percentOf(option, poll);
        return (
          <button
            key={option.id}
            type="button"
            aria-pressed={isChosen}
            disabled={sending !== null || (hasVoted && anonymous)}
            onClick={() => choose(option)}
            className={classes(
              "press relative flex min-h-11 items-center gap-3 overflow-hidden rounded-input border px-3.5 py-2 text-left text-row",
              isChosen ? "border-primary" : "border-border",
              !results && "bg-surface-3",
            )}
          >
            {results && (
              <>
                <span
                  aria-hidden
                  className={classes(
                    "absolute inset-y-0 left-0 transition-[width] duration-300",
                    isChosen ? "bg-primary/20" : "bg-ink/8",
                  )}
                  style={{ width: `${percent}%` }}
                />
                <span className="figures relative w-[3.1em] shrink-0 font-semibold whitespace-nowrap">
                  {percent}%
                </span>
              </>
            )}
            <span className="relative min-w-0 flex-1 wrap-anywhere">{option.text}</span>
            {sending === option.id ? (
              <Spinner className="relative size-4" />
            ) : (
              isChosen && <Check aria-hidden size={18} className="relative shrink-0 text-primary" />
            )}
          </button>
        );
      })}
      <div className="flex flex-wrap items-center gap-x-3 gap-y-1 text-small text-muted-foreground">
        <span className="figures">
          {total ? translate("Голосов: {n}", { n: total }) : translate("Пока никто не голосовал")}
        </span>
        {hasVoted && (
          <button
            type="button"
            disabled={sending !== null}
            onClick={() => void send("retract", () => api.unvotePoll(postId))}
            className="touch-area underline underline-offset-2 disabled:opacity-50"
          >
            {translate("Отменить голос")}
          </button>
        )}
        {hasVoted && !anonymous && (
          <span className="ml-auto flex items-center gap-1.5">
            <Users aria-hidden size={14} />
            {translate("Тап — кто выбрал")}
          </span>
        )}
      </div>
      {shown && (
        <PollVotersSheet
          postId={postId}
          option={shown}
          openProfile={openProfile}
          onClose={() => setShown(null)}
        />
      )}
    </section>
  );
}
