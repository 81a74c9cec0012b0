/** What one of the two writes, message by message: known from its number, so that any page can go on with it. */
export type Kind = "text" | "photo" | "album" | "voice" | "edit" | "deletion";

const OTHERS: readonly Kind[] = ["photo", "album", "voice", "edit", "deletion"];

export const kindOf = (number: number): Kind =>
  number % 10 === 0 ? OTHERS[(number / 10 - 1) % OTHERS.length]! : "text";

/** Nothing is written on a voice message: its length says whose it is, and which. */
export const secondsOf = (name: string, number: number): number => number * 2 + (name === "anna" ? 0 : 1);
const voiceName = (seconds: number): string =>
  `${seconds % 2 === 0 ? "anna" : "boris"} ${Math.floor(seconds / 2)}`;

/** Ends the first words of a message that is to be changed, and of one that is to be deleted. */
export const WRONG = "?";
export const UNWANTED = "!";

interface Shown {
  content?: string | null;
  file_name?: string | null;
  voice_duration?: number | null;
}

/** How a message is called, whatever it consists of. */
export const titleOf = ({ content, file_name, voice_duration }: Shown): string =>
  content || file_name || (voice_duration == null ? "nothing" : voiceName(voice_duration));

export const photoNames = (title: string): string[] => [title, `${title}-2`, `${title}-3`];

/** What must stand in the chat in the end. */
export function expectedOf(name: string, number: number): string[] {
  const title = `${name} ${number}`;
  const kind = kindOf(number);
  if (kind === "deletion") return [];
  return kind === "album" ? photoNames(title) : [title];
}

/** Files go up beside the texts, and stand wherever they have arrived. */
export const isInTurn = (title: string): boolean => {
  const kind = kindOf(Number(title.split(" ")[1]?.split("-")[0]));
  return kind === "text" || kind === "edit";
};
