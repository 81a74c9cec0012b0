import type { ComponentProps } from "react";
import { classes, Input } from "@/components/kit";

const DIGITS = 6;

export const isWholeCode = (code: string): boolean => code.length === DIGITS;

interface CodeInputProps extends Omit<ComponentProps<typeof Input>, "value" | "onChange"> {
  value: string;
  onCode: (code: string) => void;
}

/** For the code out of a letter, also pasted with blanks or dashes; phones offer to fill it in. */
export function CodeInput({ value, onCode, className, ...props }: CodeInputProps) {
  return (
    <Input
      inputMode="numeric"
      autoComplete="one-time-code"
      placeholder="000000"
      {...props}
      value={value}
      onChange={(event) => onCode(event.target.value.replace(/\D/g, "").slice(0, DIGITS))}
      className={classes("figures h-11 text-center text-title font-semibold tracking-[0.4em]", className)}
    />
  );
}
