/*
 * Supplies the parts of a card as plain elements that take the usual attributes. Each one spreads
 * the props before its className, so the caller's classes join the defaults and don't replace
 * them.
 */
import type { ComponentProps } from "react";
import { classes } from "./classes";

export function Card({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={classes("plate", className)} />;
}
export function CardHeader({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={classes("flex flex-col gap-1.5 p-6", className)} />;
}
export function CardTitle({ className, ...props }: ComponentProps<"h3">) {
  return <h3 {...props} className={classes("text-large font-semibold", className)} />;
}
export function CardDescription({ className, ...props }: ComponentProps<"p">) {
  return <p {...props} className={classes("text-small text-muted-foreground", className)} />;
}
/**
 * No top padding: the header above already leaves the gap. Used without a header, it brings no
 * space of its own at the top.
 */
export function CardContent({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={classes("p-6 pt-0", className)} />;
}
export function CardFooter({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={classes("flex items-center gap-3 p-6 pt-0", className)} />;
}
