import { isPhoneApp } from "@/platform/host";

/** Keeps the page in step with the phone's keyboard, for as long as the page lives. Browsers do this themselves. */
export async function keyboardSync(): Promise<void> {
  if (isPhoneApp()) (await import("./following")).followKeyboard();
}
