import { config } from "@/platform/config";
import { isIos } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { useNativeBuild } from "../native-build";

/** What runs here, for whoever asks for help. */
export function Footer() {
  const t = useT();
  const { appVersion: version, appBuild: build } = config;
  const nativeBuild = useNativeBuild();
  return (
    <footer className="grid gap-1 px-4 pt-2 text-center text-small text-muted-foreground select-text">
      <p>
        {t("OVK {version} · сборка {build}", { version, build })}
        {nativeBuild && nativeBuild !== build && ` · ${isIos() ? "iOS" : "Android"} ${nativeBuild}`}
      </p>
      <p>{t("Анимированные эмодзи: Noto Emoji, Google, CC BY 4.0")}</p>
    </footer>
  );
}
