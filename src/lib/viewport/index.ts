// Placeholder until the viewport services are built: the door's names and types stand.
import type { RefObject } from "react";

export const useNarrowScreen = (): boolean => false;
/** While active, the back action calls the handler and does nothing else. */
export const useBackAction = (_active: boolean, _handler: () => void): void => {};
export const refreshInsets = (): void => {};
export const onInsetsChange =
  (_listener: () => void): (() => void) =>
  () => {};
/** How far the on-screen keyboard reaches into the page, px. */
export const useKeyboardInset = (): number => 0;
/** Keeps the scroll positions of a screen's scroll areas, and puts them back when `restore` says so. */
export const useScrollRestore = (
  _container: RefObject<HTMLElement | null>,
  _entryKey: string,
  _path: string,
  _restore: boolean,
  _disabled: boolean,
): void => {};
/** Follows the system bars on Android. */
export const syncAndroidInsets = (): void => {};
/** Follows the on-screen keyboard on phones. */
export const keyboardSync = (): void => {};
