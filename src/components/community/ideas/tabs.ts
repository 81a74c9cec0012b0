/**
 * Lists the tabs in order with their texts; "as const" keeps the ids literal, so the id type
 * follows the list. An unknown or missing word gives the first tab.
 */
export const ideaTabs = [
  { id: "top", label: "Топ", empty: "Открытых идей пока нет — предложите первую." },
  { id: "new", label: "Бездна", empty: "В бездне пусто." },
  { id: "done", label: "Реализовано", empty: "Пока ничего не реализовано." },
  { id: "mine", label: "Мои", empty: "Вы ещё не предлагали идей." },
] as const;

type IdeaTab = (typeof ideaTabs)[number];
export type IdeaTabId = IdeaTab["id"];

/** The address may hold any word. */
export const tabOf = (word: string | null): IdeaTab => ideaTabs.find(({ id }) => id === word) ?? ideaTabs[0];
