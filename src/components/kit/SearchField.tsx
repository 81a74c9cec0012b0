/*
 * A search input whose text lives with the caller: typing and the cross both report through
 * onValueChange, and the new value comes back as a prop. FIELD is the shared look, to which the
 * input adds its own classes.
 */
import type { ComponentProps } from "react";
import { useT } from "@/platform/i18n";
import { IconButton } from "./Button";
import { classes } from "./classes";
import { MaskIcon } from "./MaskIcon";

/** Every text field's look. What stands in an empty one must fit into its line, however large the text. */
export const FIELD =
  "w-full text-ellipsis placeholder:text-[length:min(1em,5vw)] rounded-input border border-border bg-surface-3 px-4 text-body text-foreground transition-colors disabled:cursor-not-allowed disabled:opacity-50 aria-invalid:border-destructive";

/**
 * The omitted props are those the field sets itself; onValueChange hands over the text in place of
 * an event.
 */
interface SearchFieldProps extends Omit<ComponentProps<"input">, "value" | "onChange" | "type"> {
  value: string;
  onValueChange: (value: string) => void;
}

/** The field above lists; its cross empties it and keeps the focus there. */
export function SearchField({ value, onValueChange, className, ...props }: SearchFieldProps) {
  const t = useT();
  // Props may replace the placeholder, label and hints before the spread, but not the type, value
  // or handler after it; className goes to the wrapper. The cross exists only while there is text,
  // and preventing its mouse down keeps the focus in the input. The browser's own cross is hidden,
  // so two never show.
  return (
    <div className={classes("relative", className)}>
      <MaskIcon
        name="search"
        size={18}
        className="pointer-events-none absolute inset-y-0 left-3.5 my-auto text-muted-foreground"
      />
      <input
        placeholder={t("Поиск")}
        aria-label={t("Поиск")}
        autoComplete="off"
        enterKeyHint="search"
        {...props}
        type="search"
        value={value}
        onChange={(event) => onValueChange(event.target.value)}
        className={classes(
          FIELD,
          "h-10 appearance-none truncate rounded-control border-transparent bg-surface-4/70 px-10 placeholder-shown:pr-3.5 [&::-webkit-search-cancel-button]:hidden",
        )}
      />
      {value && (
        <IconButton
          label={t("Очистить")}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onValueChange("")}
          className="absolute inset-y-0 right-1 my-auto size-8 text-muted-foreground"
        >
          <MaskIcon name="close" size={16} />
        </IconButton>
      )}
    </div>
  );
}
