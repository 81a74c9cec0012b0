import { Button, type ButtonProps } from "./Button";

/** For the place beside a page's title. Has no ground: phones have no room for one. */
export const HeaderButton = (props: ButtonProps) => (
  <Button variant="ghost" size="small" {...props} className="px-0 whitespace-nowrap" />
);
