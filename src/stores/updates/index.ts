export { applyOtaNow, getBundleInfo, isOtaPending } from "./applying";
export {
  type AppUpdateOffer,
  checkAppUpdate,
  findAppUpdate,
  installAppUpdate,
  openDownload,
  updateErrorText,
} from "./offers";
export { checkOtaUpdate, getOtaTestChannel, setOtaTestChannel } from "./phone-bundles";
export { renewClient } from "./renewing";
