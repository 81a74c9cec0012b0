/*
 * Shows the version and build of the running client, the build of the native app where it differs,
 * and the credit for the emoji. While a newer bundle waits, a button to start it takes the place
 * of the cloud that marks an update over the air.
 */
import { Cloud } from "lucide-react";
import { Button } from "@/components/kit";
import { config } from "@/platform/config";
import { isIos } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { useNativeBuild } from "../native-build";
import { useWaitingBundle } from "./waiting-bundle";

/** The running version, which support asks for, and a newer one that can be started. */
export function Footer() {
  const t = useT();
  const { appVersion: version, appBuild: build } = config;
  // Added to the line only when it is known and not the same as the client's build: client 120 in
  // an iOS app 118 adds "· iOS 118", while equal numbers are shown once.
  const nativeBuild = useNativeBuild();
  const { isWaiting, isApplying, isFromAir, apply } = useWaitingBundle();
  // Used twice, as the name for screen readers and as the tooltip.
  const fromAir = t("Обновлено по воздуху (OTA)");
  return (
    <footer className="grid justify-items-center gap-1 px-4 pt-2 text-center text-small text-balance text-muted-foreground select-text">
      <p>
        {t("OVK {version} · сборка {build}", { version, build })}
        {nativeBuild && nativeBuild !== build && ` · ${isIos() ? "iOS" : "Android"} ${nativeBuild}`}
        {isFromAir && !isWaiting && (
          <span
            role="img"
            aria-label={fromAir}
            title={fromAir}
            className="ml-1.5 inline-block align-[-0.15em]"
          >
            <Cloud aria-hidden size={14} />
          </span>
        )}
      </p>
      {isWaiting && (
        <Button size="small" disabled={isApplying} onClick={() => void apply()} className="my-1">
          {isApplying ? t("Обновляю…") : t("Обновить сейчас")}
        </Button>
      )}
      <p>{t("Анимированные эмодзи: Noto Emoji, Google, CC BY 4.0")}</p>
    </footer>
  );
}
