// not translated: other languages have the browser's own formats
const MONTHS = "января февраля марта апреля мая июня июля августа сентября октября ноября декабря".split(" ");

const two = (figure: number): string => String(figure).padStart(2, "0");
const dayAndMonth = (date: Date): string => `${date.getDate()} ${MONTHS[date.getMonth()]}`;

// not translated: as above
const FORMATS: ReadonlyArray<[Intl.DateTimeFormatOptions, (date: Date) => string]> = [
  [{ hour: "2-digit", minute: "2-digit" }, (date) => `${two(date.getHours())}:${two(date.getMinutes())}`],
  [{ day: "2-digit", month: "2-digit" }, (date) => `${two(date.getDate())}.${two(date.getMonth() + 1)}`],
  [{ day: "numeric", month: "long" }, dayAndMonth],
  [
    { day: "numeric", month: "long", year: "numeric" },
    (date) => `${dayAndMonth(date)} ${date.getFullYear()} г.`,
  ],
];

/**
 * Dates as chat lists show them, written without `Intl` for Russian, the language of most users: the first
 * `Intl.DateTimeFormat` takes 3 MB of memory and delays the start.
 */
export function russianFormat(options: Intl.DateTimeFormatOptions) {
  const wanted = JSON.stringify(options);
  const format = FORMATS.find(([known]) => JSON.stringify(known) === wanted)?.[1];
  return format && { format: (date?: Date | number) => format(new Date(date ?? Date.now())) };
}
