/*
 * Shows the form in which one action is written: its button, verb, sentences, effect, flags and
 * translations. The draft belongs to the caller: a part of the form passes its changed fields to
 * `change`, which merges them into the action and hands the whole of it to `onChange`, and the new
 * value comes back as a prop. A change of the verb or of `solo` also rewrites the Russian
 * sentences on the way. Only the chosen case and the preview of the effect are state of the sheet
 * itself, so another action needs a sheet with another key.
 */
import { Play } from "lucide-react";
import { type ReactNode, useId, useState } from "react";
import {
  Button,
  classes,
  Dialog,
  DialogContent,
  DialogTitle,
  focusSheet,
  Input,
  Label,
  Select,
  Switch,
} from "@/components/kit";
import { currentLanguage, useT } from "@/platform/i18n";
import { cutText } from "@/platform/text";
import type { Action } from "@/server/api/records";
import { actionPhrase, russianAddresseePhrase, trailingPreposition } from "@/stores/actions";
import { ACTION_EFFECTS, normalizeActionFx } from "../fx";
import { ActionEffect } from "../MessageActionEffect";
import { fillPhrase } from "../sentence";
import { fillActionPhrases, isAccusative } from "./editing";

/**
 * The greatest length of each kind of text. Fields are cut to it on every change, so a draft
 * edited here doesn't grow past it; `phrase` holds for each sentence in all three languages.
 */
const LONGEST = { emoji: 8, name: 40, verb: 60, phrase: 120 };

/**
 * The sheet neither saves nor closes by itself. `action` must be the latest draft, because each
 * change is merged into the one last passed in, and an `onChange` that didn't store its argument
 * would leave the fields as they were.
 */
interface EditSheetProps {
  action: Action;
  onChange: (action: Action) => void;
  isSaving: boolean;
  onSave: () => void;
  onClose: () => void;
}

/** What the parts of the sheet share. */
interface PartProps {
  action: Action;
  /**
   * Takes only the fields that differ; the others keep their values from the current draft.
   */
  change: (changes: Partial<Action>) => void;
}

export function EditSheet({ action, onChange, isSaving, onSave, onClose }: EditSheetProps) {
  const t = useT();
  // Read from the addressee's sentence once, when the sheet is mounted. It has to be kept apart
  // from the sentence, since that may be empty or reworded by hand while the choice still counts
  // for the next verb. "Вас обнимает {who}" starts it as true, an empty sentence as false.
  const [accusative, setAccusative] = useState(() => isAccusative(action));
  const change = (changes: Partial<Action>) => {
    const next = { ...action, ...changes };
    // The presence of the key counts, not its value, so clearing the verb or switching `solo` off
    // rewrites the sentences too. Editing a sentence brings neither key and is passed on
    // untouched; otherwise the text just typed could be replaced. The old `action` goes along
    // because its verb tells automatic sentences from handwritten ones.
    const isReworded = "verb" in changes || "solo" in changes;
    onChange(isReworded ? fillActionPhrases(next, accusative, action) : next);
  };
  // Choosing a case writes the addressee's sentence anew, even over one worded by hand, unlike a
  // change of the verb. With a blank verb there is nothing to build from: only the choice is
  // remembered, for the verb to come.
  const chooseCase = (isAccusativeNow: boolean) => {
    setAccusative(isAccusativeNow);
    if (action.verb.trim()) {
      onChange({ ...action, phrase_ru_you: russianAddresseePhrase(action.verb, isAccusativeNow) });
    }
  };
  const part = { action, change };
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        onOpenAutoFocus={focusSheet}
        className="grid-cols-[minmax(0,1fr)] grid-rows-[auto_minmax(0,1fr)_auto] gap-3 overflow-hidden p-0 pb-0 outline-none wide:max-w-120 wide:p-0"
      >
        <DialogTitle className="px-5 pt-5 pr-14">
          {action.id ? t("Действие") : t("Новое действие")}
        </DialogTitle>
        <div className="grid grid-cols-[minmax(0,1fr)] content-start gap-4 overflow-y-auto overscroll-contain px-5 pt-1 pb-2">
          <div className="flex gap-2">
            <Input
              aria-label={t("Эмодзи")}
              value={action.emoji}
              onChange={(event) => change({ emoji: cutText(event.target.value, LONGEST.emoji) })}
              className="w-16 shrink-0 px-1 text-center text-large"
            />
            <Input
              aria-label={t("Кнопка, например «Подмигнуть»")}
              placeholder={t("Кнопка, например «Подмигнуть»")}
              value={action.name}
              onChange={(event) => change({ name: cutText(event.target.value, LONGEST.name) })}
            />
          </div>
          <Field caption={t("Глагол в сообщении")}>
            {(id) => (
              <Input
                id={id}
                // not translated: the verb is Russian in every language
                placeholder="подмигивает"
                value={action.verb}
                onChange={(event) => change({ verb: cutText(event.target.value, LONGEST.verb) })}
              />
            )}
          </Field>
          {action.verb.trim() && (
            <RussianSentences {...part} accusative={accusative} onChooseCase={chooseCase} />
          )}
          <EffectChoice {...part} />
          <Flags {...part} />
          <Translations {...part} />
        </div>
        <div className="border-t border-divider px-5 pt-3 pb-[calc(var(--sab)+14px)]">
          <Button disabled={isSaving} onClick={onSave} className="w-full">
            {isSaving ? t("Сохраняю и перевожу…") : t("Сохранить")}
          </Button>
        </div>
      </DialogContent>
    </Dialog>
  );
}

/**
 * Ties a caption to its control. The control is made by a function because it needs the id
 * generated here; without that id on it, the label would name nothing and a click on the caption
 * wouldn't focus the field.
 */
function Field({ caption, children }: { caption: ReactNode; children: (id: string) => ReactNode }) {
  const id = useId();
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-1.5">
      <Label htmlFor={id}>{caption}</Label>
      {children(id)}
    </div>
  );
}

/** One sentence; "{who}" and "{whom}" are written as they are. */
function PhraseField({
  field,
  caption,
  placeholder,
  action,
  change,
}: PartProps & { field: keyof Action; caption: string; placeholder?: string }) {
  // `field` is both the key that is read and the one that is written, so one component serves all
  // the sentences. A missing or null value is shown as an empty string, which keeps the input
  // controlled.
  return (
    <Field caption={caption}>
      {(id) => (
        <Input
          id={id}
          placeholder={placeholder}
          value={String(action[field] ?? "")}
          onChange={(event) => change({ [field]: cutText(event.target.value, LONGEST.phrase) })}
        />
      )}
    </Field>
  );
}

const Block = ({ children }: { children: ReactNode }) => (
  <section className="grid gap-3 rounded-card bg-surface-4/40 p-3.5">{children}</section>
);
const Note = ({ children }: { children: ReactNode }) => (
  <p className="text-small text-muted-foreground">{children}</p>
);

interface RussianSentencesProps extends PartProps {
  accusative: boolean;
  onChooseCase: (accusative: boolean) => void;
}

/**
 * Shows what the sender, the addressee and the others will read. The first two sentences can be
 * edited; the last is put together from the verb for display and is not a field of the action.
 */
function RussianSentences({ accusative, onChooseCase, ...part }: RussianSentencesProps) {
  const t = useT();
  const { verb, solo } = part.action;
  // The first item is the value for `accusative`: false writes "Вам", true writes "Вас".
  const sides = [
    [false, t("Вам (кому?)")],
    [true, t("Вас (кого?)")],
  ] as const;
  // An action about oneself has no addressee, so `solo` hides that sentence and the choice of case
  // and drops "{whom}" from the last line. The choice is also hidden when the verb ends in a
  // preposition. With "обнимает" the last line reads «{who} обнимает {whom}».
  return (
    <Block>
      <Note>{t("Как увидят: можно поправить. {who} — кто, {whom} — кому")}</Note>
      <PhraseField field="phrase_ru_self" caption={t("Отправителю")} {...part} />
      {!solo && (
        <>
          <PhraseField field="phrase_ru_you" caption={t("Адресату")} {...part} />
          {!trailingPreposition(verb) && (
            <fieldset aria-label={t("Вам или Вас")} className="flex rounded-control bg-surface-4/70 p-1">
              {sides.map(([side, label]) => (
                <button
                  key={label}
                  type="button"
                  aria-pressed={accusative === side}
                  onClick={() => onChooseCase(side)}
                  className={classes(
                    "press min-h-9 flex-1 rounded-control px-2 text-small font-medium",
                    accusative === side && "lift-1 bg-card",
                  )}
                >
                  {label}
                </button>
              ))}
            </fieldset>
          )}
        </>
      )}
      <Note>
        {t("Остальным")}: «{"{who}"} {verb.trim()}
        {!solo && " {whom}"}»
      </Note>
    </Block>
  );
}

function EffectChoice({ action, change }: PartProps) {
  const t = useT();
  /** Rises with every showing. */
  const [run, setRun] = useState(0);
  // Set back by the effect's `onDone`, which unmounts it, so the preview leaves nothing behind on
  // the screen.
  const [isPlaying, setPlaying] = useState(false);
  // Sample names for the preview, which shows the sentence as the addressee would read it.
  const names = { who: t("Марк"), whom: t("вам") };
  return (
    <Field caption={t("Эффект у получателя")}>
      {(id) => (
        <div className="flex gap-2">
          <Select
            id={id}
            value={normalizeActionFx(action.fx)}
            onValueChange={(fx) => change({ fx })}
            className="flex-1"
          >
            {ACTION_EFFECTS.map(({ key, label }) => (
              <option key={key} value={key}>
                {t(label)}
              </option>
            ))}
          </Select>
          <Button
            variant="secondary"
            className="min-h-10 px-4 py-1"
            onClick={() => {
              // The number is the effect's key. A press during a showing leaves `isPlaying` true,
              // so only the new key mounts the effect afresh and starts it from the beginning.
              setRun((last) => last + 1);
              setPlaying(true);
            }}
          >
            <Play size={16} fill="currentColor" />
            {t("Показать")}
          </Button>
          {isPlaying && (
            <ActionEffect
              key={run}
              play={{
                fx: action.fx,
                emoji: action.emoji,
                phrase: fillPhrase(actionPhrase(action, currentLanguage(), "you"), names),
              }}
              onDone={() => setPlaying(false)}
            />
          )}
        </div>
      )}
    </Field>
  );
}

function Flags({ action, change }: PartProps) {
  const t = useT();
  // Each entry holds the field, its label and its present value. A missing `is_active` counts as
  // on, since only an explicit false hides an action, while the other flags count as off when
  // missing.
  const flags = [
    ["is_active", t("Показывать"), action.is_active !== false],
    ["solo", t("Про себя, без адресата"), action.solo],
    ["adult", "18+", action.adult],
    ["premium", t("Премиум"), action.premium],
  ] as const;
  // The switches use the same `change` as the text fields, so turning on `solo` also empties the
  // addressee's sentence and takes "{whom}" out of an automatic sender's sentence.
  return (
    <div className="grid gap-1">
      {flags.map(([field, label, isOn = false]) => (
        <Label key={field} className="flex min-h-10 items-center justify-between gap-3 text-row font-normal">
          {label}
          <Switch checked={isOn} onCheckedChange={(checked) => change({ [field]: checked })} />
        </Label>
      ))}
      {action.adult && <Note>{t("Действие 18+ видят только те, кто включил «Показывать 18+»")}</Note>}
      {action.solo && (
        <Note>
          {t(
            "Действие про себя: «Вы запомнили это», остальным — «{who} запомнил это»; в группе кому — не спрашиваем",
          )}
        </Note>
      )}
    </div>
  );
}

/** What an empty field could say. */
const EXAMPLES = {
  en: ["Wink", "{who} winks at {whom}", "You wink at {whom}", "{who} winks at you"],
  ko: [
    "윙크하기",
    "{who}님이 {whom}님에게 윙크해요",
    "{whom}님에게 윙크했어요",
    "{who}님이 당신에게 윙크해요",
  ],
} as const;

/**
 * Offers the same four fields for English and Korean. They may stay empty, and nothing here is
 * derived from the verb: the grey examples are placeholders and never become part of the draft.
 */
function Translations({ action, change }: PartProps) {
  const t = useT();
  const part = { action, change };
  return (
    <Block>
      <h3 className="text-row font-semibold">{t("Переводы")}</h3>
      <Note>
        {t(
          "Необязательно: пустые поля заполнит переводчик при сохранении. В каждом языке — кнопка и фразы для остальных, отправителя и адресата.",
        )}
      </Note>
      {(["en", "ko"] as const).map((language) => {
        // The order in `EXAMPLES` matters: the button, then the sentences for the others, the
        // sender and the addressee.
        const [name, others, self, you] = EXAMPLES[language];
        // `as const` keeps the type at "name_en" or "name_ko". As a plain string it couldn't be
        // used as a key of the action.
        const field = `name_${language}` as const;
        return (
          <div key={language} className="grid gap-3">
            <p className="text-tiny font-semibold text-muted-foreground">{language.toUpperCase()}</p>
            <Input
              aria-label={`${t("Кнопка")} ${language.toUpperCase()}`}
              placeholder={name}
              value={action[field] ?? ""}
              onChange={(event) => change({ [field]: cutText(event.target.value, LONGEST.name) })}
            />
            <PhraseField
              field={`phrase_${language}`}
              caption={t("Остальным")}
              placeholder={others}
              {...part}
            />
            <PhraseField
              field={`phrase_${language}_self`}
              caption={t("Отправителю")}
              placeholder={self}
              {...part}
            />
            <PhraseField
              field={`phrase_${language}_you`}
              caption={t("Адресату")}
              placeholder={you}
              {...part}
            />
          </div>
        );
      })}
    </Block>
  );
}
