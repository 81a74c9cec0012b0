/*
 * Lays out one setting as a label with a hint beside a switch, whose state and changes belong to
 * the caller.
 */
import { type ReactNode, useId } from "react";
import { Switch } from "@/components/kit";

interface SettingProps {
  label: string;
  hint: string;
  icon?: ReactNode;
  checked: boolean;
  disabled?: boolean;
  onCheckedChange: (isOn: boolean) => void;
}

/** One switch among the call's settings. */
export function Setting({ label, hint, icon, ...props }: SettingProps) {
  // Names the switch after the label alone; the hint stays outside that name. `useId` keeps
  // several settings on one page apart.
  const id = useId();
  return (
    <div className="flex items-start gap-3 py-2.5">
      <span className="min-w-0 flex-1">
        <span id={id} className="flex items-center gap-1.5 text-row font-semibold">
          {icon}
          {label}
        </span>
        <span className="block text-small text-muted-foreground">{hint}</span>
      </span>
      <Switch {...props} aria-labelledby={id} />
    </div>
  );
}
