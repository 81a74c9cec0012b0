import { desktopBridge } from "@/platform/host";
import { otaUpdaterAvailable } from "@/platform/ota";

/** Keeps the client new while it runs, where its host can load another one; a browser gets it with the page. */
export function renewClient(): void {
  if (!otaUpdaterAvailable() && !desktopBridge()?.otaApply) return;
  void import("./watching").then(
    ({ scheduleOtaChecks, watchOtaApply }) => {
      scheduleOtaChecks();
      watchOtaApply();
    },
    () => {}, // the next start asks for it again
  );
}
