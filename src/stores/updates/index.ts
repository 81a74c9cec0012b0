export {
  type AppUpdateOffer,
  type AppUpdateResult,
  checkAppUpdate,
  findAppUpdate,
  installAppUpdate,
  openDownload,
  updateErrorText,
} from "./offers";
