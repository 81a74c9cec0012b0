import { desktopBridge } from "@/platform/host";
import { otaUpdaterAvailable } from "@/platform/ota";

/** Looks for newer clients while this one runs, in apps that can load one. A browser gets them with each page load. */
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
