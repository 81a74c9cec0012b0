// Placeholder until the viewport services are built: the door's names and types stand.
export const useNarrowScreen = (): boolean => false;
/** While active, the back action calls the handler and does nothing else. */
export const useBackAction = (_active: boolean, _handler: () => void): void => {};
export const refreshInsets = (): void => {};
export const onInsetsChange =
  (_listener: () => void): (() => void) =>
  () => {};
/** How far the on-screen keyboard reaches into the page, px. */
export const useKeyboardInset = (): number => 0;
