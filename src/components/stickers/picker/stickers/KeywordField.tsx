/*
 * Supplies a keyword input that strips whitespace from each change first and only then cuts the
 * rest to length, so pasted blanks don't use up the limit.
 */
import { Input } from "@/components/kit";
import { cutText } from "@/platform/text";

const LONGEST_KEYWORD = 40;

/**
 * The parent holds the text; onChange hands it the cleaned value.
 */
interface KeywordFieldProps {
  value: string;
  onChange: (keyword: string) => void;
  placeholder: string;
}

/** One word: what one types never has blanks in it. */
export const KeywordField = ({ value, onChange, placeholder }: KeywordFieldProps) => (
  <Input
    autoFocus
    value={value}
    onChange={({ target }) => onChange(cutText(target.value.replace(/\s/g, ""), LONGEST_KEYWORD))}
    placeholder={placeholder}
    aria-label={placeholder}
    autoCapitalize="off"
    autoCorrect="off"
    autoComplete="off"
    spellCheck={false}
    enterKeyHint="done"
  />
);
