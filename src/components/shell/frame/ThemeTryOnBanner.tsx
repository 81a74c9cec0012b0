import { lazyPart } from "@/platform/lazy";
import { useThemeTryOn } from "@/stores/theme";

const TryOnBanner = lazyPart(() => import("./TryOnBanner"));

/** While a theme is tried on, leads back to its editor or ends the look, from wherever the user went. */
export function ThemeTryOnBanner() {
  return useThemeTryOn() && <TryOnBanner />;
}
