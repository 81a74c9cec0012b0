export { type DesktopBridge, desktopBridge, type ToastPayload } from "./desktop";
export { type HapticStyle, haptic, hapticFeedback, vibrate } from "./haptics";
export { openExternalLink, publicWebBase } from "./links";
export {
  canConvertFile,
  type HostPlatform,
  hostPlatform,
  isAndroid,
  isIos,
  isPhoneApp,
  loadableFileUrl,
  type NativeUploadRecord,
  type PhonePlugins,
  phonePlugin,
} from "./phone";
export { hideKeyboard, isTouchFirst } from "./touch";
