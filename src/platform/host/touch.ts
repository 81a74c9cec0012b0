import { isPhoneApp, phonePlugin } from "./phone";

/** Whether people write here with a keyboard on the screen: Enter begins a new line, and focus brings it up. */
export const isTouchFirst = (): boolean => isPhoneApp() || matchMedia("(pointer: coarse)").matches;

/** Lets go of the field and puts the keyboard on the screen away. */
export function hideKeyboard(): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement) focused.blur();
  void phonePlugin("Keyboard")
    ?.hide()
    .catch(() => {});
}
