/** What the desktop shell's toast shows. */
export interface ToastPayload {
  title: string;
  body: string;
  chatId?: string;
  avatar?: string;
}

/** The shell's operations. An older shell may lack any of them: probe each member. */
export interface DesktopBridge {
  platform?: string;
  setLang?(language: string): void;
  saveFile?(
    url: string,
    name: string,
  ): Promise<{ success: boolean; path?: string; canceled?: boolean; error?: string }>;
  onTranslateClipboard?(callback: (text: string) => void): () => void;
  notify?(payload: ToastPayload): void;
  onOpenChat?(callback: (chatId: string) => void): () => void;
  playerWidgetEnabled?(): Promise<boolean>;
  setPlayerWidget?(on: boolean): void;
  openExternal?(url: string): void;
}

/** The shell around the page, or nothing in a browser and in the phone apps. */
export function desktopBridge(): DesktopBridge | undefined {
  return (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
}
