// Placeholder until the kit is built: the door's names and types stand.
import type { ComponentProps, CSSProperties, ReactNode } from "react";

export type IconName = string;
export const MaskIcon = (_props: {
  name: IconName;
  size?: number | readonly [number, number];
  className?: string;
  style?: CSSProperties;
}) => <i aria-hidden />;
export const PageHeader = (props: {
  title: ReactNode;
  onBack?: () => void;
  left?: ReactNode;
  right?: ReactNode;
}) => <header>{props.title}</header>;
export const useGlassHeaderHeight = (_element: HTMLElement | null, _enabled = true): void => {};
export const SkeletonLoader = (props: { className?: string; style?: CSSProperties }) => <div {...props} />;
export const CachedImage = (props: {
  src: string;
  className?: string;
  imgClassName?: string;
  alt?: string;
  onReady?: (loaded: boolean) => void;
}) => <img src={props.src} alt={props.alt ?? ""} className={props.className} />;
export const Avatar = (props: { id?: string | null; avatarUrl?: string | null; className?: string }) => (
  <div className={props.className} />
);
/** variant "primary" fills, "secondary" sits on the surface, "ghost" is bare, "destructive" warns. */
export const Button = ({
  variant: _variant,
  ...props
}: ComponentProps<"button"> & { variant?: "primary" | "secondary" | "ghost" | "destructive" }) => (
  <button type="button" {...props} />
);
export const Input = (props: ComponentProps<"input">) => <input {...props} />;
// biome-ignore lint/a11y/noLabelWithoutControl: the caller names the control
export const Label = (props: ComponentProps<"label">) => <label {...props} />;
export const Card = (props: ComponentProps<"div">) => <div {...props} />;
export const CardHeader = Card;
export const CardTitle = Card;
export const CardDescription = Card;
export const CardContent = Card;
export const CardFooter = Card;
/** The modal dialog: `<Dialog open onOpenChange><DialogContent>…`; on narrow screens a sheet at the bottom. */
export const Dialog = (props: {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  children: ReactNode;
}) => (props.open ? props.children : null);
export const DialogContent = Card;
export const DialogHeader = Card;
export const DialogTitle = Card;
export const DialogDescription = Card;
export const askConfirm = async (
  _question: string,
  _options?: { ok?: string; cancel?: string; danger?: boolean },
): Promise<boolean> => false;
/** Draws the toasts; mounted once by the root. */
export const ToastHost = () => null;
export const APP_LOGO_URL = "";
/** Joins class names; later ones win where they set the same thing. */
export const classes = (...names: Array<string | false | null | undefined>): string =>
  names.filter(Boolean).join(" ");
