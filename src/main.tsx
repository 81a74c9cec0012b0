import "./styles/index.css";
import { createRoot } from "react-dom/client";
import { AuthPage } from "@/components/account/auth";
import { ErrorBoundary } from "@/components/shell/frame";
import { after } from "@/platform/cleanup";
import { refuseStrayFiles } from "@/platform/files";
import { startOnHost } from "@/platform/host";
import { loadFirstTexts } from "@/platform/i18n";
import { appLog, installAppLogHooks } from "@/platform/log";
import { applyNavAnimationAttribute } from "@/platform/motion";
import { bootOta, restoreOtaRoute } from "@/platform/ota";
import { hideBrokenPictures } from "@/platform/pictures";
import { installAndroidImagePaste } from "@/platform/share";
import { dropStrayPresses } from "@/platform/stray-presses";
import { centreFocusedFields, keyboardSync, syncAndroidInsets, watchAppHeight } from "@/platform/viewport";
import { warmImageCache } from "@/server/cache";
import { installBugReportHotkey, startCrashGuard } from "@/server/crash";
import { hasAccessToken, startHealthProbe } from "@/server/http";
import { finishWipe, watchSession } from "@/server/session";
import { loadAhead } from "@/stores/chats";
import { startPlayerForHost } from "@/stores/player";
import { initTheme } from "@/stores/theme";
import { renewClient } from "@/stores/updates";
import { App, firstScreen, hasArrived } from "./App";

/** By then the page has reloaded into the new client, or it never will. */
const OTA_RELOAD_MS = 5000;

/** Loads the emoji of the first screens into memory at once: reading them from the database one by one is slower. */
async function warmEmoji(): Promise<void> {
  const count = await warmImageCache("/media/noto/");
  if (count) appLog.info(`noto warm ${count}`);
}

let isRendered = false;

/** The bare address names no screen. A redirect by the router would draw the client twice. */
function chooseFirstScreen(): void {
  if (location.pathname !== "/") return;
  // `idx` is the number that the router would add
  history.replaceState({ idx: 0, ...history.state }, "", firstScreen());
}

function render(): void {
  if (isRendered) return;
  isRendered = true;
  // before the router reads the history
  restoreOtaRoute();
  chooseFirstScreen();
  createRoot(document.getElementById("root")!).render(
    <ErrorBoundary>
      <App />
    </ErrorBoundary>,
  );
  startPlayerForHost();
  renewClient();
}

// a bot's page could load the client into its own frame under its own name; hosts that send headers refuse that
if (window !== window.top) throw new Error("OVK doesn't run inside other pages");

startOnHost(() => {
  installAppLogHooks();
  installBugReportHotkey();
  startCrashGuard();
  installAndroidImagePaste();
  refuseStrayFiles();
  dropStrayPresses();
  hideBrokenPictures();
  watchSession();
  startHealthProbe();
  void warmEmoji();
  initTheme();
  applyNavAnimationAttribute(); // after the theme, which writes the same attribute
  if (/android/i.test(navigator.userAgent)) document.documentElement.setAttribute("spellcheck", "false");

  /** The texts, what is left of an account that was signed out while the page closed, and the way in. */
  const prepared = Promise.allSettled([
    loadFirstTexts(),
    finishWipe(),
    hasAccessToken() || AuthPage.prefetch(),
  ]);
  bootOta()
    .catch(() => false)
    .then((isReloading) => {
      if (isReloading) after(OTA_RELOAD_MS, render);
      else void prepared.then(() => (hasArrived(location.pathname) ? loadAhead() : undefined)).then(render);
    });

  watchAppHeight();
  centreFocusedFields();
  syncAndroidInsets();
  void keyboardSync().catch((error) => appLog.warn(`keyboard: ${error}`));
});
