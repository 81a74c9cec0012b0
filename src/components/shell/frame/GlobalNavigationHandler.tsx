import { useEffect } from "react";
import { useNavigate } from "react-router";
import { Cleanup } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { listenToPhone, phonePlugin } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { LAUNCHED_KEY, lendNavigator, navigate, readIncomingUrl } from "@/platform/links";
import { toast } from "@/platform/toast";
import { showPage } from "@/platform/viewport";

function openIncomingUrl(url: string | undefined): void {
  const target = url ? readIncomingUrl(url) : null;
  if (target) showPage();
  if (target?.open === "share-inbox") raise("velk:share-inbox");
  else if (target) navigate(target.path);
}

function followLinks(): () => void {
  const app = phonePlugin("App");
  if (!app) return () => {};
  if (!sessionStorage.getItem(LAUNCHED_KEY)) {
    sessionStorage.setItem(LAUNCHED_KEY, "1");
    void app
      .getLaunchUrl()
      .then((launch) => openIncomingUrl(launch?.url))
      .catch(() => {});
  }
  return listenToPhone(app.addListener("appUrlOpen", ({ url }) => openIncomingUrl(url)));
}

/** Turns what happens outside the screens (links, events, an ended session) into navigation. */
export function GlobalNavigationHandler() {
  const go = useNavigate();

  useEffect(
    () =>
      lendNavigator((path, options) => {
        // A chat opened from another one makes no entry in the history, like one opened from the list: the page would
        // stay the same when somebody goes back from it.
        const isSamePage = path === "/chat" && location.pathname === path;
        void go(path, isSamePage ? { ...options, replace: true } : options);
      }),
    [go],
  );

  useEffect(() => {
    const cleanup = new Cleanup();
    cleanup.add(on("velk:navigate", (path) => navigate(path)));
    cleanup.add(
      on("velk:force-logout", ({ reason }) => {
        toast(translate(reason === "revoked" ? "Сеанс завершён с другого устройства" : "Войдите снова"));
        navigate("/auth", { replace: true });
      }),
    );
    cleanup.add(followLinks());
    return () => cleanup.run();
  }, []);
  return null;
}
