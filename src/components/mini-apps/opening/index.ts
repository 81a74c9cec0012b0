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
export { askedBots, openMiniApp } from "./openMiniApp";
export { shareMiniApp } from "./sharing";
