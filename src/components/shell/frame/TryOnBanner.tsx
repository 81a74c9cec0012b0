/*
 * Floats a bar over the screens while a theme is tried on; one button returns to the path the
 * try-on started from, the other ends it. The ref callback standAboveScreens raises --sat on the
 * bar's parent, and the cleanup it returns undoes this when the bar leaves the page.
 */
import { useLocation, useNavigate } from "react-router";
import { Button, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { setThemeTryOn, useThemeTryOn } from "@/stores/theme";

const GAP_PX = 8;

/** All screens begin below it, until undone: to them it is a part of the phone's status bar. */
function standAboveScreens(banner: HTMLElement | null): (() => void) | undefined {
  const screens = banner?.parentElement;
  const page = screens?.parentElement;
  if (!screens || !page) return;
  // Kept one level up, since a --sat that refers to itself on the same element would be a cycle
  // and invalid.
  page.style.setProperty("--sat-of-device", "var(--sat)");
  const observer = new ResizeObserver(() => {
    // With an inset of 20px and a bar 52px high, screens begin at 20 + 52 + 8 = 80px. The bar
    // reads --sat-of-device, so its own offset doesn't move it.
    screens.style.setProperty("--sat", `calc(var(--sat-of-device) + ${banner.offsetHeight + GAP_PX}px)`);
  });
  observer.observe(banner);
  return () => {
    observer.disconnect();
    screens.style.removeProperty("--sat");
    page.style.removeProperty("--sat-of-device");
  };
}

export default function TryOnBanner() {
  const tryOn = useThemeTryOn();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const t = useT();
  if (!tryOn || pathname === tryOn.from) return null;
  return (
    <div
      ref={standAboveScreens}
      title={tryOn.theme.name.trim() || t("Моя тема")}
      className="lift-2 fixed inset-x-0 top-[calc(var(--sat-of-device)+0.5rem)] z-40 mx-auto flex w-fit max-w-[calc(100%-16px)] items-center gap-1 rounded-pill bg-card p-1"
    >
      <Button
        className="shrink gap-[8px] rounded-pill px-edge"
        aria-label={t("К редактору")}
        onClick={() => void navigate(tryOn.from)}
      >
        <MaskIcon name="rowAppearance" size={18} />
        {t("Примерка")}
        <MaskIcon name="chevron" size={[7, 12]} />
      </Button>
      <Button
        variant="secondary"
        className="size-[max(44px,2rem)] rounded-pill p-0"
        aria-label={t("Отменить примерку")}
        onClick={() => setThemeTryOn(null)}
      >
        <MaskIcon name="close" size={14} />
      </Button>
    </div>
  );
}
