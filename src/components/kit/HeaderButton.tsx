import type { ComponentProps } from "react";
import { useSoftStyle } from "@/stores/theme";
import { Button, type ButtonProps, IconButton } from "./Button";
import { classes } from "./classes";

/** For the place beside a page's title. Has no ground: phones have no room for one. */
export const HeaderButton = (props: ButtonProps) => (
  <Button variant="ghost" size="small" {...props} className="px-0 whitespace-nowrap" />
);

/** An icon beside a page's title: it looks like the way back on the other side. */
export function HeaderIconButton({ className, ...props }: ComponentProps<typeof IconButton>) {
  const isSoft = useSoftStyle();
  return (
    <IconButton
      variant={isSoft ? "pill" : "plain"}
      {...props}
      className={classes(isSoft && "h-[31px] w-[37px]", className)}
    />
  );
}
