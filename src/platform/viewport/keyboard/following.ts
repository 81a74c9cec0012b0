import { isAndroid, isIos, phonePlugin } from "@/platform/host";
import { followAndroidFrames } from "./android";
import { followByMeasuring } from "./fallback";
import { followIosFrames } from "./ios";

/** Follows the keyboard by the frames that the app sends of its movement; if it sends none, by measuring. */
export function followKeyboard(): void {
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
