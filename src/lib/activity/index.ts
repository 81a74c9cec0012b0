// Placeholder until the activity store is built: the door's names and types stand.
export type ActivityKind = "typing" | "voice" | "video";
export interface ActivityEntry {
  userId: string;
  username: string;
  kind: ActivityKind;
  phrase: string;
  until: number;
  swapAt: number;
}
export const useChatActivity = (_chatId: string): readonly ActivityEntry[] => [];
export const useActivityLookup = (): ((chatId: string) => readonly ActivityEntry[]) => () => [];
export const activityText = (_entries: readonly ActivityEntry[], _isGroup: boolean): string | null => null;
export const sendActivity = (_chatId: string, _kind: ActivityKind | "stop"): void => {};
