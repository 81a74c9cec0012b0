import type { Person } from "./people";

export type Mode = "user" | "group" | "channel";

/** Everything typed and picked in the dialog. */
export interface Form {
  mode: Mode;
  text: string;
  groupName: string;
  /** In the order picked. */
  members: readonly Person[];
  channelName: string;
  handle: string;
  description: string;
  showsAuthors: boolean;
  link: string;
}

export const EMPTY_FORM: Form = {
  mode: "user",
  text: "",
  groupName: "",
  members: [],
  channelName: "",
  handle: "",
  description: "",
  showsAuthors: false,
  link: "",
};

/** What every part of the dialog gets. */
export interface PanelProps {
  form: Form;
  change: (changes: Partial<Form>) => void;
}
