import { useEffect, useState } from "react";
import { Cleanup } from "@/platform/cleanup";
import { desktopBridge, type UpdateState } from "@/platform/host";
import { readStored, writeStored } from "@/platform/storage";
import { type AppUpdateOffer, checkAppUpdate } from "@/stores/updates";

const DISMISSED_KEY = "update_dismissed_version";

const isDismissed = (version: string): boolean => readStored(DISMISSED_KEY) === version;

/** What the desktop shell's own updater is at, as long as there is something to show. */
export type ShellUpdate = Extract<UpdateState, { state: "available" | "downloading" | "downloaded" }>;

interface Offering {
  /** Shown rather than `offer` when there are both. */
  update: ShellUpdate | null;
  /** Read from the servers, where the shell can't update itself. */
  offer: AppUpdateOffer | null;
  /** Nobody wants to hear of this version any more. */
  dismiss(version: string): void;
}

/** Looks for a newer version when the banner comes, and follows the shell's updater. */
export function useOffering(): Offering {
  const [update, setUpdate] = useState<ShellUpdate | null>(null);
  const [offer, setOffer] = useState<AppUpdateOffer | null>(null);
  useEffect(() => {
    let isWanted = true;
    const lookForOffer = async () => {
      const found = await checkAppUpdate();
      if (isWanted && found && !isDismissed(found.version)) setOffer(found);
    };
    const follow = (told: UpdateState) => {
      // the shell reports a downloaded version again at each check, also one that was dismissed
      if ("version" in told && isDismissed(told.version)) return;
      if (told.state === "error") void lookForOffer();
      setUpdate(told.state === "error" || told.state === "none" ? null : told);
    };
    const { checkUpdate, onUpdate } = desktopBridge() ?? {};
    const cleanup = new Cleanup();
    cleanup.add(() => {
      isWanted = false;
    });
    if (checkUpdate && onUpdate) {
      cleanup.add(onUpdate(follow));
      // not every installation can update itself
      checkUpdate().then(({ ok }) => (ok ? undefined : lookForOffer()), lookForOffer);
    } else void lookForOffer();
    return () => cleanup.run();
  }, []);

  const dismiss = (version: string) => {
    writeStored(DISMISSED_KEY, version, "device");
    setUpdate(null);
    setOffer(null);
  };
  return { update, offer, dismiss };
}
