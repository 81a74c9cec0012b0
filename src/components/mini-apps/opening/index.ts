export {
  closeMiniApp,
  isMiniAppOpen,
  type MiniAppLaunch,
  type MiniAppRequest,
  miniAppState,
  minimizeMiniApp,
  restoreMiniApp,
  useMiniAppState,
} from "./launch";
export { askedBots, miniAppConsentKey, openMiniApp } from "./openMiniApp";
export { shareMiniApp } from "./sharing";
