/*
 * Edits the answers of a poll inside the post's draft and the remembered choice whether the poll
 * is anonymous. The answers live in the desk's `written` store, where null means that the post has
 * no poll, so removing the poll is just writing null. Nothing is checked here beyond the number of
 * answers and their typed length: blank or repeated answers may stand until `publishPost` runs
 * `readOptions` and `pollFault`.
 */
import { Plus, X } from "lucide-react";
import { Button, CheckBox, IconButton, Input } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { PostDesk } from "./PostDesk";
import { LEAST_OPTIONS, MOST_OPTIONS } from "./polls";

/**
 * Limits what is typed or pasted into one input; `pollFault` has no check of its own for length.
 */
const LONGEST_OPTION = 100;

/** The answers of a poll; its question is the post's text. */
export function PollEditor({ desk }: { desk: PostDesk }) {
  // Answers are told apart by their position alone, so equal or empty ones can stand side by side.
  const options = useStore(desk.written, (written) => written.options);
  // Kept in `marks` and not in the draft: it survives publishing and applies to the next poll.
  const isAnonymous = useStore(desk.marks, (marks) => marks.isAnonymous);
  if (!options) return null;
  // Takes the complete next list, so callers build a new array with `with`, `toSpliced` or a
  // spread and leave the stored one unchanged.
  const change = (next: readonly string[]) => desk.write({ options: next });
  return (
    <fieldset aria-label={translate("Варианты ответа")} className="grid min-w-0 gap-2">
      <div className="flex items-center justify-between gap-3">
        <p className="text-small font-medium text-muted-foreground">{translate("Варианты ответа")}</p>
        <IconButton
          label={translate("Убрать опрос")}
          className="size-8"
          onClick={() => desk.write({ options: null })}
        >
          <X size={18} />
        </IconButton>
      </div>
      {options.map((option, at) => {
        // Counts from 1 and follows the position: when the second of three answers is removed, the
        // third becomes number 2. The inputs take their text from the draft, so the index as key
        // still shows the right words.
        const name = translate("Вариант {n}", { n: at + 1 });
        return (
          <div key={at} className="flex items-center gap-1.5">
            <Input
              value={option}
              maxLength={LONGEST_OPTION}
              placeholder={name}
              aria-label={name}
              onChange={({ target }) => change(options.with(at, target.value))}
            />
            {options.length > LEAST_OPTIONS && (
              <IconButton
                label={translate("Убрать вариант")}
                className="size-9"
                onClick={() => change(options.toSpliced(at, 1))}
              >
                <X size={18} />
              </IconButton>
            )}
          </div>
        );
      })}
      {options.length < MOST_OPTIONS && (
        <Button
          size="small"
          variant="ghost"
          className="justify-self-start"
          onClick={() => change([...options, ""])}
        >
          <Plus size={16} />
          {translate("Добавить вариант")}
        </Button>
      )}
      <CheckBox checked={isAnonymous} onCheckedChange={(isSet) => desk.mark("isAnonymous", isSet)}>
        <b className="font-semibold">{translate("Анонимный опрос")}</b>
        {" — "}
        {translate(
          isAnonymous
            ? "никто не узнает, кто как проголосовал."
            : "выключено: проголосовавшие и автор увидят, кто что выбрал.",
        )}
      </CheckBox>
    </fieldset>
  );
}
