export const MOST_OPTIONS = 10;
export const LEAST_OPTIONS = 2;

/** The options as they are published: without empty ones. */
export const readOptions = (typed: readonly string[]): string[] =>
  typed.map((option) => option.trim()).filter(Boolean);

/** Why a poll can't be published yet. */
export function pollFault(question: string, options: readonly string[]): string | null {
  if (!question) return "Напишите вопрос";
  const different = new Set(options.map((option) => option.toLowerCase()));
  return different.size < LEAST_OPTIONS ? "Нужно хотя бы два разных варианта ответа" : null;
}
