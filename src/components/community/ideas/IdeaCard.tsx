/*
 * Draws one idea with its recording or text, a line of facts, the two vote buttons and the actions
 * open to this viewer. The card keeps no state of its own: votes, reports and an admin's marks go
 * to the board, and the result comes back as a new `idea` prop. Reporting alone takes a step in
 * between, a question to confirm.
 */
import { Check, Flag, ThumbsDown, ThumbsUp, Trash2, Undo2 } from "lucide-react";
import { askConfirm, Button, Card, classes, IconButton } from "@/components/kit";
import { cachedDateFormat, uiLocaleTag } from "@/platform/dates";
import { translate, useT } from "@/platform/i18n";
import type { Idea } from "@/server/api/records";
import type { IdeaBoard } from "./board";
import { VoiceIdeaPlayer } from "./VoiceIdeaPlayer";

const dayOf = (time: string): string =>
  cachedDateFormat(uiLocaleTag(), { day: "numeric", month: "short" }, "idea", time);

/** Why a recording has no words. */
function silenceText({ voice, transcript }: Idea): string {
  // Still being worked on; the wording follows what was recorded, a video or a voice message.
  if (transcript === "pending") return voice?.video ? "Расшифровываю видео…" : "Расшифровываю голосовое…";
  // Reached only without text, so any state other than "pending" and "error" means that no words
  // were made out.
  return transcript === "error" ? "Не удалось расшифровать голосовое" : "В голосовом не разобрать слов";
}

interface IdeaVoteButtonProps {
  isLike: boolean;
  count: number;
  /**
   * This is the viewer's own vote.
   */
  chosen: boolean;
  disabled: boolean;
  onClick: () => void;
}

/**
 * The fading of a disabled button belongs to the unchosen look only. A vote disables both buttons,
 * and this way the chosen one keeps its full accent colour while the other fades.
 */
function IdeaVoteButton({ isLike, count, chosen, disabled, onClick }: IdeaVoteButtonProps) {
  const t = useT();
  const Icon = isLike ? ThumbsUp : ThumbsDown;
  const label = t(isLike ? "Нравится" : "Не нравится");
  return (
    <button
      type="button"
      title={label}
      aria-label={`${label}: ${count}`}
      aria-pressed={chosen}
      disabled={disabled}
      onClick={onClick}
      className={classes(
        "press touch-area figures inline-flex h-8 items-center gap-1.5 rounded-control px-3 text-small font-semibold",
        chosen
          ? "bg-accent text-accent-foreground"
          : "bg-surface-4/70 enabled:hover:bg-surface-4 disabled:opacity-50",
      )}
    >
      <Icon size={16} aria-hidden />
      {count}
    </button>
  );
}

interface IdeaCardProps {
  /**
   * As `board.shown` gives it, so a vote on its way to the server is already counted in.
   */
  idea: Idea;
  board: IdeaBoard;
  isAdmin: boolean;
  /**
   * True only while an action on this very idea is under way; other cards stay enabled meanwhile.
   */
  isBusy: boolean;
  /** In the ranking. */
  place?: number;
}

/**
 * Reports an idea once the user has confirmed it; declining does nothing.
 */
async function askReport(board: IdeaBoard, idea: Idea): Promise<void> {
  // Read from the store at the moment of the click, because `isBusy` covers this idea alone: an
  // action on another one also holds the question back.
  if (board.state.get().busy) return;
  const question = translate("Пожаловаться на эту идею? Её проверит модератор.");
  if (await askConfirm(question, { ok: translate("Пожаловаться") })) await board.reportIdea(idea);
}

export function IdeaCard({ idea, board, isAdmin, isBusy, place }: IdeaCardProps) {
  const t = useT();
  const { text, voice, mine, my_vote, likes, dislikes, done_at } = idea;
  const isDone = idea.status === "done";
  // A vote can't be changed or taken back here: 1 and -1 both lock the buttons, 0 or a missing
  // vote leaves them open. One's own idea can't be voted for at all.
  const cannotVote = mine === true || Boolean(my_vote) || isBusy;
  // Facts that don't apply are false or undefined and drop out, so the separators stay right: a
  // done idea of one's own gives "day · ✓ реализовано day · ваша идея". Without `done_at` the mark
  // stands without its day.
  const facts = [
    dayOf(idea.created_at),
    isDone && `✓ ${t("реализовано")}${done_at ? ` ${dayOf(done_at)}` : ""}`,
    mine && t("ваша идея"),
  ].filter(Boolean);
  // Text wins over the state of the recording: once the words are there they replace the note, and
  // an idea with neither text nor voice shows no paragraph. Places start at 1, so the truthiness
  // check hides the number only where none was given. The admin's first button makes the same
  // "done" call for setting the mark and for taking it off; only its label and icon follow the
  // status. Reporting is offered neither to admins nor on one's own idea.
  return (
    <Card className="flex gap-3 p-4">
      {place && (
        <span className="figures min-w-6 pt-px text-row font-semibold text-muted-foreground">{place}</span>
      )}
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-2">
        {voice && <VoiceIdeaPlayer idea={idea.id} voice={voice} />}
        {text ? (
          <p className="text-row whitespace-pre-wrap [overflow-wrap:anywhere]">{text}</p>
        ) : (
          voice && <p className="text-row text-muted-foreground">{t(silenceText(idea))}</p>
        )}
        <p className={classes("text-small", isDone ? "text-success" : "text-muted-foreground")}>
          {facts.join(" · ")}
        </p>
        <div className="flex flex-wrap items-center gap-2">
          <IdeaVoteButton
            isLike
            count={likes}
            chosen={my_vote === 1}
            disabled={cannotVote}
            onClick={() => void board.voteIdea(idea, 1)}
          />
          <IdeaVoteButton
            isLike={false}
            count={dislikes}
            chosen={my_vote === -1}
            disabled={cannotVote}
            onClick={() => void board.voteIdea(idea, -1)}
          />
          {!isAdmin && !mine && (
            <IconButton
              label={t("Пожаловаться")}
              disabled={isBusy}
              onClick={() => void askReport(board, idea)}
              className="ml-auto size-8 text-muted-foreground"
            >
              <Flag size={16} />
            </IconButton>
          )}
          {isAdmin && (
            // on a narrow screen both go to the next line
            <span className="ml-auto flex flex-wrap items-center justify-end gap-2">
              <Button
                size="small"
                variant="secondary"
                disabled={isBusy}
                onClick={() => void board.markIdea(idea, "done")}
              >
                {isDone ? (
                  <Undo2 size={15} aria-hidden />
                ) : (
                  <Check size={15} aria-hidden className="hidden wide:block" />
                )}
                {t(isDone ? "Снять" : "Реализовано")}
              </Button>
              <IconButton
                label={t("Убрать идею")}
                disabled={isBusy}
                onClick={() => void board.markIdea(idea, "hide")}
                className="size-8 text-destructive"
              >
                <Trash2 size={16} />
              </IconButton>
            </span>
          )}
        </div>
      </div>
    </Card>
  );
}
