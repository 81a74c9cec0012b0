export {
  DESKTOP_AGENT_TOKEN,
  type DesktopBridge,
  desktopBridge,
  type InstallKind,
  type InstallUpdateResult,
  type OtaInfo,
  type PlayerCommand,
  type PlayerWidgetState,
  type ReportInfo,
  type SaveFileResult,
  type ScreenPickOptions,
  type ScreenSource,
  type ToastPayload,
  type UpdateCheckResult,
  type UpdateDownloadResult,
  type UpdateState,
  type WholeDesktopBridge,
} from "./desktop";
export { isStoreBuild, storeDistribution } from "./distribution";
export { type HapticStyle, haptic, hapticFeedback, vibrate } from "./haptics";
export { openExternalLink, publicWebBase } from "./links";
export { listenToPhone } from "./listening";
export {
  type CallPluginEvents,
  type HostPlatform,
  hostPlatform,
  isAndroid,
  isIos,
  isPhoneApp,
  loadableFileUrl,
  type MediaPlaybackUpdate,
  type NativePickedFile,
  type NativeUploadRecord,
  type NativeVideoRect,
  type PhoneBundle,
  type PhonePlugins,
  phonePlugin,
  type SystemCall,
  type SystemCallEvents,
  startOnHost,
} from "./phone";
export { hideKeyboard, isTouchFirst } from "./touch";
