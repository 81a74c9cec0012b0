/*
 * A search input whose text belongs to the caller: typing and the cross both go out through
 * `onChange`, and the field shows what comes back as `text`. The browser's own cross is hidden in
 * favour of a labelled button, which is there only while there is text.
 */
import { Search, X } from "lucide-react";
import { type Ref, useImperativeHandle, useRef } from "react";
import { classes, IconButton, Input } from "@/components/kit";
import { useT } from "@/lib/i18n";

export interface SearchFieldProps {
  ref?: Ref<HTMLInputElement>;
  text: string;
  /** What can be searched for, in words. */
  label: string;
  onChange: (text: string) => void;
}

/** The field that a search is typed into, with a cross that empties it. */
export function SearchField({ ref, text, label, onChange }: SearchFieldProps) {
  const t = useT();
  const field = useRef<HTMLInputElement>(null);
  // The element is needed here for the focus and outside through `ref`, so the inner ref holds it
  // and hands it on. By this time the input is mounted, hence the `!`.
  useImperativeHandle(ref, () => field.current!);
  const clear = () => {
    onChange("");
    // The cross disappears with the text, and the focus would be lost with it.
    field.current?.focus();
  };
  return (
    <div className="relative min-w-0 flex-1">
      <Search
        size={18}
        aria-hidden
        className="pointer-events-none absolute top-1/2 left-3.5 -translate-y-1/2 text-muted-foreground"
      />
      <Input
        ref={field}
        type="search"
        enterKeyHint="search"
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        value={text}
        onChange={(event) => onChange(event.target.value)}
        placeholder={label}
        aria-label={label}
        className={classes(
          "truncate rounded-control pl-10 [&::-webkit-search-cancel-button]:hidden",
          text && "pr-10",
        )}
      />
      {text && (
        <IconButton
          label={t("Очистить")}
          onClick={clear}
          className="absolute top-1/2 right-1 size-8 -translate-y-1/2"
        >
          <X size={18} />
        </IconButton>
      )}
    </div>
  );
}
