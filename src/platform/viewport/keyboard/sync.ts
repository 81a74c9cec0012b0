import { isAndroid, isIos, isPhoneApp, phonePlugin } from "@/platform/host";
import { followAndroidFrames } from "./android";
import { followByMeasuring } from "./fallback";
import { followIosFrames } from "./ios";

/**
 * Keeps the page in step with the phone's keyboard, for as long as the page lives: with the frames of its movement
 * where the app sends them, else by measuring. Browsers do this themselves.
 */
export function keyboardSync(): void {
  if (!isPhoneApp()) return;
  let isNative = false;
  const onNative = () => {
    isNative = true;
  };
  followByMeasuring(() => isNative);
  if (isIos()) followIosFrames(onNative);
  if (isAndroid()) {
    // the app must not resize the page as well; the plugin's own constant is this word
    void phonePlugin("Keyboard")
      ?.setResizeMode({ mode: "none" as never })
      .catch(() => {});
    followAndroidFrames(onNative);
  }
}
