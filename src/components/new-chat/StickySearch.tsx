import { SearchField, type SearchFieldProps } from "@/components/message-search";

/** Stays in reach at the top while what it found scrolls under it. */
export const StickySearch = (props: SearchFieldProps) => (
  <div className="sticky -top-3 z-10 -mx-1 flex bg-surface-2 px-1 py-2">
    <SearchField {...props} />
  </div>
);
