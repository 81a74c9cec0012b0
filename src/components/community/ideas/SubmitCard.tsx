/*
 * Lets the user write an idea and send it, keeping the draft in storage with each change. Typing
 * goes through `write` to the state and the storage alike; sending clears both, but only if they
 * still hold what was sent, and then tells the page.
 */
import { useState } from "react";
import { Button, Card, TextArea, useBusy } from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { readStored, writeStored } from "@/platform/storage";
import { cutText } from "@/platform/text";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";

/**
 * Counted without the blanks around the text, so three spaces don't enable the button.
 */
const SHORTEST = 3;
const LONGEST = 4000;
/** What is being written stands over other screens and a reload, until it was sent. */
const DRAFT_KEY = "velk:idea-draft";

export function SubmitCard({ onSent }: { onSent: () => void }) {
  const t = useT();
  const [text, setText] = useState(() => readStored(DRAFT_KEY) ?? "");
  const [isSending, run] = useBusy();

  // A text beyond the limit is cut, in the field as in the draft. An emptied field stores null
  // instead of an empty string.
  const write = (typed: string) => {
    const next = cutText(typed, LONGEST);
    setText(next);
    writeStored(DRAFT_KEY, next || null, "account");
  };
  const idea = text.trim();
  // If the request fails, nothing below it runs, and the text and its draft stay for another try.
  const send = async () => {
    await api.createIdea(idea);
    // The field stays open while sending, so the draft may have moved on: with "abc" sent and
    // "abcd" stored, "abcd" is kept.
    if (readStored(DRAFT_KEY)?.trim() === idea) writeStored(DRAFT_KEY, null);
    // Compares with the current text through the updater, because `text` in this closure dates
    // from the click.
    setText((now) => (now.trim() === idea ? "" : now));
    toast.success(translate("Идея в ящике — спасибо!"));
    onSent();
  };

  return (
    <Card className="grid gap-3 p-4">
      <TextArea
        rows={3}
        value={text}
        onChange={(event) => write(event.target.value)}
        placeholder={t("Что добавить, что поменять, что бесит?")}
        aria-label={t("Что добавить, что поменять, что бесит?")}
        className="min-h-22"
      />
      <div className="flex flex-wrap items-center justify-end gap-3">
        <p className="flex-[1_1_12rem] text-small text-muted-foreground">
          {t(
            "Идею увидят все — без вашего имени. Голос за чужую идею: +5 к вайбометру, лайк вашей: +10 вам.",
          )}
        </p>
        <Button
          disabled={isSending || idea.length < SHORTEST}
          onClick={() => void run(send, "Не удалось отправить")}
        >
          {t(isSending ? "Отправляю…" : "Предложить")}
        </Button>
      </div>
    </Card>
  );
}
