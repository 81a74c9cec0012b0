/*
 * Shows the words of a voice message and the button that asks for them, both led by the row's
 * transcript_status. Folding isn't stored in the message: its _key sits in the
 * collapsedTranscripts marks of RowContext, which is how two separate components agree on it.
 * While the words are open the button is gone; folding them brings it back, and a press then only
 * flips the mark instead of asking again.
 */
import { use } from "react";
import { toggleMark } from "@/components/conversation/state";
import { copyText } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import type { Row } from "@/stores/conversation";
import { RowContext } from "../context";
import { OWN_TAPS } from "../presses";
import { TranslationToggle, translationOf, useUntranslated } from "../text";

/**
 * A row with an error or with no status isn't done either, so its button offers to transcribe.
 */
const isDone = ({ transcript_status }: Row): boolean => transcript_status === "done";

function useFolded({ _key }: Row): boolean {
  const { marks } = use(RowContext);
  return useStore(marks, ({ collapsedTranscripts }) => collapsedTranscripts.has(_key));
}

/** Asks for the words of a recording, or shows them again. */
export function TranscribeButton({ message }: { message: Row }) {
  const { marks, actions, kind } = use(RowContext);
  const isFolded = useFolded(message);
  // Needs no case for an error: none of these conditions holds then, so the button stays and works
  // as the retry. A done transcript gets the button only while it is folded.
  if (message.delivery || kind === "secret" || (isDone(message) && !isFolded)) return null;
  const isPending = message.transcript_status === "pending";
  const label = translate(isDone(message) ? "Показать расшифровку" : "Расшифровать");
  return (
    <button
      type="button"
      {...OWN_TAPS}
      title={label}
      aria-label={label}
      disabled={isPending}
      onClick={(event) => {
        event.stopPropagation();
        // Done can only mean folded here, because the early return above took the unfolded case.
        // Flipping the mark shows the words that the row already has.
        if (isDone(message)) toggleMark(marks, "collapsedTranscripts", message._key);
        else actions.transcribe(message._key);
      }}
      className="msg-words press touch-area grid h-7 min-w-[36px] shrink-0 place-items-center rounded-pill tint-15 px-2 text-small font-semibold disabled:opacity-60"
    >
      {isPending ? "…" : "Аа"}
    </button>
  );
}

/** The words of a recording, once somebody wanted them. */
export function Transcript({ message }: { message: Row }) {
  const isFolded = useFolded(message);
  if (message.transcript_status === "pending") {
    return <p className="text-small opacity-80">{translate("Распознаю…")}</p>;
  }
  if (message.transcript_status === "error") {
    return <p className="text-small">{translate("Не удалось расшифровать — попробуй ещё раз.")}</p>;
  }
  // Pending and error have returned by now. A transcript that is done but empty draws nothing.
  if (!isDone(message) || !message.voice_transcript || isFolded) return null;
  return <Words message={message} transcript={message.voice_transcript} />;
}

function Words({ message, transcript }: { message: Row; transcript: string }) {
  const { marks } = use(RowContext);
  // The prefix keeps this mark apart from one under the bare _key, so the transcript switches
  // language on its own.
  const markKey = `t:${message._key}`;
  const isOriginal = useUntranslated(markKey);
  const translation = translationOf(transcript, message.transcript_translations);
  // Without a translation the original is shown, whatever the mark says. Copying below takes this
  // same text, so the user gets the language on screen.
  const text = translation && !isOriginal ? translation : transcript;
  const copy = () =>
    copyText(text).then(
      () => toast.success(translate("Текст скопирован")),
      () => toast.error(translate("Не удалось скопировать")),
    );
  const link = "touch-area text-tiny font-semibold opacity-85";
  return (
    <div className="max-w-80 pb-0.5">
      <p className="text-row whitespace-pre-wrap">
        {text} {translation && <TranslationToggle markKey={markKey} isOriginal={isOriginal} />}
      </p>
      <p className="mt-1 flex gap-4">
        <button type="button" {...OWN_TAPS} onClick={() => void copy()} className={link}>
          {translate("Скопировать")}
        </button>
        <button
          type="button"
          {...OWN_TAPS}
          onClick={() => toggleMark(marks, "collapsedTranscripts", message._key)}
          className={link}
        >
          {translate("Свернуть")}
        </button>
      </p>
    </div>
  );
}
