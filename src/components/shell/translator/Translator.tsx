/*
 * Shows a dialog where a text is typed or pasted, translated and its translation copied. Text,
 * languages, busy flag, error and result live in the shared `translator` store, which outlives the
 * dialog, so the component itself holds only a reference to the field. What the user does goes out
 * through `setText`, `chooseLanguage` and `translateText`; the answer returns as a change of the
 * store, which draws the dialog anew. An error takes the place of the result.
 */
import { ArrowRight, Copy, Languages } from "lucide-react";
import { type ClipboardEvent, type KeyboardEvent, type ReactNode, useId, useRef } from "react";
import { Button, Dialog, DialogContent, DialogHeader, DialogTitle, Select, TextArea } from "@/components/kit";
import { copyText } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { languageName, TRANSLATE_LANGUAGES } from "./languages";
import { chooseLanguage, peerLanguage, setText, translateText, translator } from "./translating";

/** Translates between the user's language and the one of whoever they talk to. */
export default function Translator({ open, onClose }: { open: boolean; onClose: () => void }) {
  const t = useT();
  const state = useStore(translator);
  const field = useRef<HTMLTextAreaElement>(null);
  // Blank means nothing but whitespace, the same test by which `translateText` returns without a
  // request.
  const isBlank = !state.text.trim();

  // The paste event comes before the field changes, so `state.text` is still the old text and the
  // new one has to be read from the clipboard data. The browser's own insertion isn't prevented:
  // it brings the text into the store through `onChange`. A paste into an existing text sends
  // nothing, since the pasted piece alone isn't the whole text.
  const translateOnPaste = (event: ClipboardEvent) => {
    if (isBlank) void translateText(event.clipboardData.getData("text"));
  };
  const translateOnEnter = (event: KeyboardEvent) => {
    // Enter alone stays a line break. A press while a request is running sends another one, and
    // the store then shows only the answer to the latest.
    if (event.key !== "Enter" || !(event.ctrlKey || event.metaKey)) return;
    event.preventDefault();
    void translateText(state.text);
  };

  return (
    <Dialog open={open} onOpenChange={(isOpen) => !isOpen && onClose()}>
      <DialogContent
        className="gap-4 wide:max-w-120"
        onOpenAutoFocus={(event) => {
          // Without this the dialog would choose what to focus by itself and could take the focus
          // away from the field.
          event.preventDefault();
          field.current?.focus({ preventScroll: true });
        }}
      >
        <DialogHeader>
          <DialogTitle className="flex items-center justify-center gap-2.5 wide:justify-start">
            <Languages size={20} aria-hidden />
            {t("Переводчик")}
          </DialogTitle>
        </DialogHeader>
        <div className="flex flex-wrap gap-3 [&>*]:grow [&>*]:basis-[8.5rem] [&>*]:first:grow-9">
          <LanguagePicker
            label={t("Язык текста")}
            value={state.from}
            onChoose={(code) => chooseLanguage("from", code)}
          >
            <option value="">{t("Определять автоматически")}</option>
          </LanguagePicker>
          <LanguagePicker
            label={t("Язык собеседника")}
            value={peerLanguage(state)}
            onChoose={(code) => chooseLanguage("peer", code)}
          />
        </div>
        <TextArea
          ref={field}
          dir="auto"
          value={state.text}
          aria-label={t("Текст для перевода")}
          placeholder={t(
            "Вставьте или напишите текст: чужой язык переведём на ваш, ваш — на язык собеседника",
          )}
          onChange={(event) => setText(event.target.value)}
          onPaste={translateOnPaste}
          onKeyDown={translateOnEnter}
          // five lines, then it grows
          className="min-h-31"
        />
        <Button disabled={state.isBusy || isBlank} onClick={() => translateText(state.text)}>
          {state.isBusy ? t("Перевожу…") : t("Перевести")}
        </Button>
        {state.error ? (
          <p role="alert" className="text-center text-row font-medium text-destructive">
            {state.error}
          </p>
        ) : (
          state.result && <Result {...state.result} />
        )}
      </DialogContent>
    </Dialog>
  );
}

/**
 * The id from `useId` ties each label to its own select, as the dialog has two of these pickers.
 * The empty option is passed in only for the text's language, where an empty code leaves
 * recognition to the server. The other picker needs none: `peerLanguage` turns an empty choice
 * into "ru" for an English interface and into "en" for others.
 */
function LanguagePicker(props: {
  label: string;
  value: string;
  onChoose: (code: string) => void;
  /** Options before the languages. */
  children?: ReactNode;
}) {
  const id = useId();
  return (
    <div className="grid min-w-0 gap-1.5">
      <label htmlFor={id} className="truncate px-1 text-small font-medium text-muted-foreground">
        {props.label}
      </label>
      <Select id={id} value={props.value} onValueChange={props.onChoose}>
        {props.children}
        {TRANSLATE_LANGUAGES.map(({ code, name }) => (
          <option key={code} value={code}>
            {name}
          </option>
        ))}
      </Select>
    </div>
  );
}

/**
 * Either code may be empty when the reply doesn't name it; `languageName` then gives an empty
 * string back, and only the arrow and the other name are seen.
 */
function Result({ translation, from, to }: { translation: string; from: string; to: string }) {
  const t = useT();
  const copy = async () => {
    try {
      await copyText(translation);
    } catch {
      return; // the text stays there to be selected by hand
    }
    // Reached only when `copyText` hasn't thrown, so a failed copy is never announced as done.
    toast.success(t("Перевод скопирован"));
  };
  return (
    <section className="grid gap-2 rounded-input bg-surface-3 px-4 py-3" aria-live="polite">
      <p className="flex items-center gap-1.5 text-small font-medium text-muted-foreground">
        {languageName(from)}
        <ArrowRight size={14} aria-hidden />
        {languageName(to)}
      </p>
      <p dir="auto" lang={to} className="text-body whitespace-pre-wrap select-text">
        {translation}
      </p>
      <Button variant="ghost" size="small" className="-ml-3.5 justify-self-start" onClick={copy}>
        <Copy size={16} aria-hidden />
        {t("Скопировать перевод")}
      </Button>
    </section>
  );
}
