import { SearchField } from "@/components/kit";

/** Stays in reach at the top while what it found scrolls under it. */
export const StickySearch = (props: { text: string; label: string; onChange: (text: string) => void }) => (
  <div className="sticky -top-3 z-10 -mx-1 bg-surface-2 px-1 py-2">
    <SearchField
      value={props.text}
      onValueChange={props.onChange}
      placeholder={props.label}
      aria-label={props.label}
      autoCapitalize="none"
      spellCheck={false}
    />
  </div>
);
