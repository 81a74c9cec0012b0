/*
 * Draws a settings row with a label, an optional hint and a round checkbox. It holds no state: the
 * caller passes checked and has to change it in onChange, or the box stays as it was.
 */
import { Check } from "lucide-react";

interface CheckRowProps {
  label: string;
  hint?: string;
  checked: boolean;
  disabled?: boolean;
  onChange: (checked: boolean) => void;
}

/**
 * The label element wraps everything, so a press on the text toggles too. The tick lies over the
 * input and ignores the pointer, letting presses through.
 */
export const CheckRow = ({ label, hint, checked, disabled, onChange }: CheckRowProps) => (
  <label className="flex min-h-14 items-center gap-3 px-4 py-2.5 not-has-disabled:hover:bg-ink/4 has-disabled:opacity-50">
    <span className="min-w-0 flex-1">
      <span className="block text-row">{label}</span>
      {hint && <span className="block text-small text-muted-foreground">{hint}</span>}
    </span>
    <span className="relative size-6 shrink-0 text-primary-foreground">
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        onChange={({ target }) => onChange(target.checked)}
        className="peer size-full appearance-none rounded-pill border-2 border-ink/25 checked:border-primary checked:bg-primary"
      />
      <Check
        size={16}
        aria-hidden
        className="pointer-events-none invisible absolute inset-0 m-auto stroke-3 peer-checked:visible"
      />
    </span>
  </label>
);
