import { createStore, useStore } from "@/platform/store";

export interface MiniAppRequest {
  botId: string;
  /** Shown until the server has named the bot. */
  botName: string;
  /** In place of the bot's own page: the address in a message's button. */
  url?: string;
  /** Where it was opened from. */
  chatId?: string;
  startParam?: string;
}

/** The one mini app that is open, or folded into its bubble. */
export interface MiniAppLaunch extends MiniAppRequest {
  /** When it was opened, in ms; another key is another launch. */
  key: number;
  minimized?: boolean;
}

const launch = createStore<MiniAppLaunch | null>(null);
let lastKey = 0;

export const miniAppState = (): MiniAppLaunch | null => launch.get();
export const useMiniAppState = (): MiniAppLaunch | null => useStore(launch);

/** Whether an app covers the client. */
export function isMiniAppOpen(): boolean {
  const open = launch.get();
  return open !== null && !open.minimized;
}

/** Takes the place of whatever was open. */
export function startMiniApp(request: MiniAppRequest): void {
  // two launches within one millisecond are still two
  lastKey = Math.max(Date.now(), lastKey + 1);
  launch.set({ ...request, key: lastKey });
}

const fold = (minimized: boolean) =>
  launch.set((open) => (open && Boolean(open.minimized) !== minimized ? { ...open, minimized } : open));

export const minimizeMiniApp = (): void => fold(true);
export const restoreMiniApp = (): void => fold(false);
export const closeMiniApp = (): void => launch.set(null);
