// Placeholder until the drafts are built: the door's names and types stand.
export const readDraft = (_chatId: string): string => "";
export const readAllDrafts = (): Record<string, string> => ({});
export const saveDraft = (_chatId: string, _text: string): void => {};
