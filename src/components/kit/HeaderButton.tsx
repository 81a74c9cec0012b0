import { Button, type ButtonProps } from "./Button";

/** Beside a page's title, where filled buttons would cut it on a phone. */
export const HeaderButton = (props: ButtonProps) => (
  <Button variant="ghost" size="small" {...props} className="px-0 whitespace-nowrap" />
);
