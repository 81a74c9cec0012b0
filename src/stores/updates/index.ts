export { applyOtaNow, type BundleInfo, getBundleInfo, isOtaPending } from "./applying";
export {
  type AppUpdateOffer,
  type AppUpdateResult,
  checkAppUpdate,
  findAppUpdate,
  installAppUpdate,
  openDownload,
  updateErrorText,
} from "./offers";
export { checkOtaUpdate, getOtaTestChannel, setOtaTestChannel } from "./phone-bundles";
export { renewClient } from "./renewing";
