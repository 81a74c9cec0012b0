import {
  AlignLeft,
  AtSign,
  Bell,
  Bug,
  ChevronRight,
  Eraser,
  Images,
  Lock,
  LogOut,
  type LucideIcon,
  Palette,
  RefreshCw,
  Sticker,
  Tag,
} from "lucide-react";
import { type ReactNode, useId } from "react";
import { useSoftStyle } from "@/stores/theme";
import { classes } from "./classes";
import { Select, Switch } from "./fields";
import type { IconName } from "./icons";
import { MaskIcon } from "./MaskIcon";

/** The line icons of settings rows, and the app's own ones that replace them in the soft look. */
const SOFT_ICONS = new Map<LucideIcon, IconName>([
  [Tag, "rowTag"],
  [AlignLeft, "rowAbout"],
  [AtSign, "rowAt"],
  [Images, "rowSaved"],
  [Bell, "rowBell"],
  [Sticker, "rowSticker"],
  [Lock, "rowLock"],
  [Palette, "rowAppearance"],
  [RefreshCw, "rowUpdate"],
  [Bug, "rowBug"],
  [Eraser, "rowCache"],
  [LogOut, "rowLogout"],
]);

const SOFT_LINES =
  "[&>*+*]:relative [&>*+*]:before:absolute [&>*+*]:before:inset-x-4 [&>*+*]:before:top-0 [&>*+*]:before:h-px [&>*+*]:before:bg-divider";

/** Groups settings rows, one under another. */
export function SettingsCard({ children, className }: { children: ReactNode; className?: string }) {
  const lines = useSoftStyle() ? SOFT_LINES : "divided";
  return <div className={classes("plate shrink-0 overflow-hidden", lines, className)}>{children}</div>;
}

/** Names the card below it. */
export function SettingsLabel({ children }: { children: ReactNode }) {
  return (
    <div className="flex flex-wrap items-center gap-1.5 px-4 pt-6 pb-2 text-small font-medium text-muted-foreground first:pt-0">
      {children}
    </div>
  );
}

/** Says more about the card above it. */
export const SettingsNote = ({ children }: { children: ReactNode }) => (
  <p className="px-4 pt-2 text-small text-pretty text-muted-foreground">{children}</p>
);

interface SettingsRowProps {
  icon?: LucideIcon;
  /** In place of the icon. */
  leading?: ReactNode;
  label: ReactNode;
  /** A second line; what goes beyond three is cut. */
  hint?: ReactNode;
  /** At the right edge. */
  value?: ReactNode;
  /** At the far right in place of the chevron; null for nothing. */
  trailing?: ReactNode;
  /** Makes the whole row a button. */
  onClick?: () => void;
  /** For a button that stands for a choice: whether it is the chosen one. */
  pressed?: boolean;
  danger?: boolean;
}

export function SettingsRow({
  icon,
  leading,
  label,
  hint,
  value,
  trailing,
  onClick,
  pressed,
  danger,
}: SettingsRowProps) {
  const isSoft = useSoftStyle();
  const content = (
    <>
      {leading ??
        (icon && (
          // hidden with large text, which needs the room
          <span className="shrink-0 @max-[12rem]:hidden">
            <RowIcon icon={icon} danger={danger} isSoft={isSoft} />
          </span>
        ))}
      {/* with large text only a small picture and a chevron fit beside the words: anything wider wraps below them */}
      <span className="grid min-w-0 flex-1 gap-0.5 @max-[12rem]:min-w-[calc(100%-112px)]">
        <span className={classes("text-row", danger && "text-destructive")}>{label}</span>
        {hint && (
          <span className="line-clamp-3 text-small text-pretty text-muted-foreground @max-[12rem]:line-clamp-none">
            {hint}
          </span>
        )}
      </span>
      {value != null && (
        <span className="max-w-[45%] truncate text-row text-muted-foreground @max-[12rem]:order-last @max-[12rem]:max-w-full @max-[12rem]:basis-full">
          {value}
        </span>
      )}
      {trailing === undefined ? onClick && <Chevron isSoft={isSoft} /> : trailing}
    </>
  );
  const look = classes(
    "@container flex w-full flex-wrap items-center gap-3 px-4 py-2.5 text-left",
    isSoft ? "min-h-[51px]" : "min-h-14",
  );
  if (!onClick) return <div className={look}>{content}</div>;
  return (
    <button
      type="button"
      aria-pressed={pressed}
      onClick={onClick}
      className={classes("focus-inside transition-colors hover:bg-ink/4 active:bg-ink/8", look)}
    >
      {content}
    </button>
  );
}

interface SettingsSwitchProps extends Pick<SettingsRowProps, "icon" | "leading" | "hint"> {
  label: string;
  checked: boolean;
  onCheckedChange: (checked: boolean) => void;
  disabled?: boolean;
}

/** A row with a switch, which a tap anywhere on the row turns. */
export function SettingsSwitch({ checked, onCheckedChange, disabled, ...row }: SettingsSwitchProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the row holds it
    <label className={classes("block", !disabled && "cursor-pointer")}>
      <SettingsRow
        {...row}
        trailing={
          <Switch
            aria-label={row.label}
            checked={checked}
            onCheckedChange={onCheckedChange}
            disabled={disabled}
          />
        }
      />
    </label>
  );
}

interface SettingsChoiceProps<Value extends string> {
  label: string;
  hint?: string;
  value: Value;
  /** Each with its text. */
  options: ReadonlyArray<readonly [value: Value, text: string]>;
  onChoose: (value: Value) => void;
}

/** A row with a drop-down; its hint has the whole width. */
export function SettingsChoice<Value extends string>(props: SettingsChoiceProps<Value>) {
  const { label, hint, value, options, onChoose } = props;
  const id = useId();
  return (
    <div className="grid gap-1 px-4 py-2">
      <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        <label htmlFor={id} className="min-w-24 flex-1 text-row">
          {label}
        </label>
        <Select
          id={id}
          value={value}
          onValueChange={(next) => onChoose(next as Value)}
          className="max-w-[max(60%,12rem)]"
        >
          {options.map(([option, text]) => (
            <option key={option} value={option}>
              {text}
            </option>
          ))}
        </Select>
      </div>
      {hint && <span className="text-small text-muted-foreground">{hint}</span>}
    </div>
  );
}

function RowIcon({ icon: Icon, danger, isSoft }: { icon: LucideIcon; danger?: boolean; isSoft: boolean }) {
  if (!isSoft) {
    return <Icon size={20} className={classes("shrink-0", danger ? "text-destructive" : "text-primary")} />;
  }
  const own = SOFT_ICONS.get(Icon);
  return (
    <span
      className={classes(
        "grid w-[22px] shrink-0 place-items-center",
        danger ? "text-destructive" : "text-ink",
      )}
    >
      {own ? <MaskIcon name={own} size={19} /> : <Icon size={19} />}
    </span>
  );
}

const Chevron = ({ isSoft }: { isSoft: boolean }) =>
  isSoft ? (
    <MaskIcon name="chevron" size={[5, 10]} className="text-muted-foreground" />
  ) : (
    <ChevronRight size={16} className="shrink-0 text-subtle-foreground" />
  );
