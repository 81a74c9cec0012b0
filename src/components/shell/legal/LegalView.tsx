import { useState } from "react";
import { useNavigate } from "react-router";
import { IconButton, PageHeader } from "@/components/kit";
import { currentLanguage, type Language } from "@/platform/i18n";
import { TextLink } from "./TextLink";
import { privacyText, termsText } from "./texts";

export type LegalKind = "terms" | "privacy";

const DOCUMENTS = { terms: termsText, privacy: privacyText };

// not translated: each label speaks to those who read its language
export const LANGUAGE_SWITCH_LABELS: Record<Language, { code: string; label: string }> = {
  ru: { code: "RU", label: "Переключить на русский" },
  en: { code: "EN", label: "Switch to English" },
  ko: { code: "KO", label: "한국어로 보기" },
};

/** Between the interface's language and one other: English, or Russian for those who read English already. */
function switchTarget(shown: Language, ofInterface: Language): Language {
  if (shown !== ofInterface) return ofInterface;
  return ofInterface === "en" ? "ru" : "en";
}

/** The keys scroll a document at once, without a tap into it. */
const takeFocus = (scroller: HTMLElement | null) => scroller?.focus({ preventScroll: true });

export function LegalView({ kind, onClose }: { kind: LegalKind; onClose: () => void }) {
  const [shownKind, setShownKind] = useState(kind);
  const [language, setLanguage] = useState(currentLanguage);
  const shown = DOCUMENTS[shownKind][language];
  const otherKind = shownKind === "terms" ? "privacy" : "terms";
  const target = switchTarget(language, currentLanguage());

  return (
    <div className="relative flex h-full flex-col bg-background">
      <PageHeader
        title={<span lang={language}>{shown.title}</span>}
        isCrowded
        onBack={onClose}
        right={
          <IconButton
            label={LANGUAGE_SWITCH_LABELS[target].label}
            lang={target}
            variant="pill"
            onClick={() => setLanguage(target)}
            className="h-auto min-h-[31px] w-auto min-w-[37px] px-1.5 text-small font-semibold"
          >
            {LANGUAGE_SWITCH_LABELS[target].code}
          </IconButton>
        }
      />
      {/* another document begins at its top; another language keeps the elements, and with them the reader's place */}
      <div
        key={shownKind}
        ref={takeFocus}
        tabIndex={-1}
        data-scroll
        className="under-header min-h-0 flex-1 overflow-y-auto select-text"
      >
        <article
          lang={language}
          className="mx-auto max-w-[36rem] px-5 pt-4 pb-[calc(var(--sab)+40px)] text-body leading-[1.55] text-pretty"
        >
          <p className="text-small text-muted-foreground">{shown.updated}</p>
          <p className="mt-3">{shown.intro}</p>
          {shown.sections.map(({ h, p }, index) => (
            <section key={index}>
              <h2 className="mt-9 text-title font-semibold text-balance">{h}</h2>
              {p.map((text, at) => (
                <Paragraph key={at} text={text} />
              ))}
            </section>
          ))}
          <p className="mt-10 border-t border-divider pt-5">
            <TextLink onClick={() => setShownKind(otherKind)}>
              {DOCUMENTS[otherKind][language].title}
            </TextLink>
          </p>
        </article>
      </div>
    </div>
  );
}

const BULLET = "• ";

/** No line begins with an arrow or a dash. */
const tieSigns = (text: string) => text.replace(/ (?=[→—])/g, "\u00a0");

/** Items of a list hang on their bullets, whether they are paragraphs or lines of one. */
function Paragraph({ text }: { text: string }) {
  return (
    <p className="mt-3">
      {tieSigns(text)
        .split("\n")
        .map((line, index) =>
          line.startsWith(BULLET) ? (
            <span key={index} className="mt-1.5 block pl-4 -indent-4 first:mt-0">
              <span className="inline-block w-4 indent-0 whitespace-pre text-muted-foreground">{BULLET}</span>
              {line.slice(BULLET.length)}
            </span>
          ) : (
            <span key={index} className="mt-3 block first:mt-0">
              {line}
            </span>
          ),
        )}
    </p>
  );
}

/** The page of /terms and /privacy, open to everybody. */
export default function LegalRoutePage({ kind }: { kind: LegalKind }) {
  const navigate = useNavigate();
  const close = () => (history.length > 1 ? navigate(-1) : navigate("/", { replace: true }));
  return <LegalView key={kind} kind={kind} onClose={close} />;
}
