// Placeholder until notifications and sounds are built: the door's names and types stand.
export interface LocalNotification {
  title: string;
  body: string;
  /** The chat id: a notification with the same tag replaces the earlier one. */
  tag?: string;
  avatar?: string;
  silent?: boolean;
  onClick: () => void;
}
export interface PlayOptions {
  loop?: boolean;
  volume?: number;
  /** The play answers a user's tap. */
  tap?: boolean;
  onEnded?: () => void;
}
export const showLocalNotification = (_notification: LocalNotification): void => {};
export const requestWebNotificationPermission = (): void => {};
export const syncNotificationSounds = async (): Promise<void> => {};
export const playSound =
  async (_url: string, _options?: PlayOptions): Promise<() => void> =>
  () => {};
export const getAudioContext = (): AudioContext | null => null;
export const startRov = (_fromUsername: string | undefined): void => {};
export const stopRov = (): void => {};
export const onRovChange = (_listener: ((on: boolean, fromUsername?: string) => void) | null): void => {};
export const dismissChatNotifications = (_chatIds: readonly string[]): void => {};
export const dismissReadChatNotifications = (_stays: (chatId: string) => boolean): void => {};
export const getPushSecret = async (): Promise<string | null> => null;
