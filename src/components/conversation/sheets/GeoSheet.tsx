/*
 * Finds the user's position, previews it on a map tile and sends it to the chat as a message. The
 * hook loads the geo module, asks it for a position when the sheet opens and again on demand, and
 * keeps module, position and error apart. The sheet picks its text and buttons from these: a
 * refusal without any position leads to a hint and, where the module can do it, to the app's
 * settings. Sending closes the sheet and clears the reply held by the composer.
 */
import { MapPin, Send } from "lucide-react";
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { sendContent } from "@/components/conversation/composer";
import { MapTilePreview } from "@/components/conversation/row";
import type { OverlayProps } from "@/components/conversation/state";
import { Button, Sheet, Spinner } from "@/components/kit";
import { type GeoError, type GeoPosition, loadGeo } from "@/platform/geo";
import { hostPlatform } from "@/platform/host";
import { useT } from "@/platform/i18n";

/**
 * The module arrives at run time through loadGeo, so its type is taken from what that promise
 * resolves to.
 */
type Geo = Awaited<ReturnType<typeof loadGeo>>;

/** The sheet's width on most phones, until it is measured. */
const MAP = { width: 340, height: 192, zoom: 16 };

/**
 * A platform without an entry falls back to the advice about browser settings.
 */
const HINTS: Partial<Record<ReturnType<typeof hostPlatform>, string>> = {
  ios: "Откройте настройки и включите «Геопозиция» для OVK.",
  android: "Настройки → Приложения → OVK → Разрешения → Местоположение.",
};

/** Keeps the last position found, even if a further search fails. */
function usePosition() {
  const t = useT();
  const [geo, setGeo] = useState<Geo | null>(null);
  const [position, setPosition] = useState<GeoPosition | null>(null);
  const [error, setError] = useState<Pick<GeoError, "kind" | "message"> | null>(null);
  // Starts as true, so the very first render already shows the spinner, before the effect has
  // begun the search.
  const [isLooking, setLooking] = useState(true);

  const look = async () => {
    setLooking(true);
    // Only the error is cleared. The position stays, so the map remains visible during a repeated
    // search.
    setError(null);
    try {
      const loaded = await loadGeo();
      // Stored before the position is asked for: if that is refused, the sheet still needs the
      // module to offer the app's settings.
      setGeo(loaded);
      setPosition(await loaded.getPosition());
    } catch (failure) {
      // Failures that carry a kind bring their own message and are shown as they are; anything
      // else becomes "unavailable" with a general text.
      const isKnown = failure instanceof Error && "kind" in failure;
      setError(
        isKnown
          ? (failure as GeoError)
          : { kind: "unavailable", message: t("Не удалось определить местоположение") },
      );
    } finally {
      setLooking(false);
    }
  };
  const start = useEffectEvent(look);
  // Runs once per opening. The void matters, since React would otherwise take the returned promise
  // for a cleanup function.
  useEffect(() => void start(), []);
  return { geo, position, error, isLooking, look: () => void look() };
}

/** Sends where the user is. */
export default function GeoSheet({ state, onClose }: OverlayProps<"location">) {
  const t = useT();
  const { geo, position, error, isLooking, look } = usePosition();
  const map = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(MAP.width);
  useLayoutEffect(() => {
    // Measured before the browser paints, so the tile isn't first seen at 340 pixels and then
    // resized. The measured width is passed after the MAP values and overrides theirs.
    if (map.current) setWidth(map.current.clientWidth);
  }, []);

  // A refusal matters only while there is no position. With an earlier one at hand, the user can
  // still send it or search again.
  const isDenied = error?.kind === "denied" && !position;
  const sendLocationMessage = () => {
    if (!position) return;
    const { lat, lng } = position;
    const { replyTo } = state.composer.get();
    onClose();
    // Without a reply, its null or undefined is passed on as the options. A falsy result means
    // that the reply stays in the composer.
    if (!sendContent(state, { place: { lat, lng } }, replyTo && { replyTo: { key: replyTo.key } })) return;
    state.composer.set((held) => ({ ...held, replyTo: null }));
  };
  return (
    <Sheet title={t("Геопозиция")} icon={MapPin} onClose={onClose}>
      <div
        ref={map}
        aria-busy={isLooking}
        className="grid place-items-center overflow-hidden rounded-[12px] bg-surface-3 text-center"
        style={{ height: MAP.height }}
      >
        {position ? (
          <MapTilePreview lat={position.lat} lng={position.lng} {...MAP} width={width} />
        ) : (
          <p
            role="status"
            className="flex items-center gap-2 px-6 text-row text-balance text-muted-foreground"
          >
            {isLooking && <Spinner />}
            {isLooking ? t("Определяю местоположение…") : error?.message}
          </p>
        )}
      </div>
      {position && geo && (
        <p className="figures text-small text-muted-foreground">
          {geo.formatCoords(position.lat, position.lng)}
          {position.accuracy !== null && ` · ${t("точность ±{m} м", { m: Math.round(position.accuracy) })}`}
        </p>
      )}
      {isDenied && (
        <p className="text-small text-muted-foreground">
          {t(
            HINTS[hostPlatform()] ??
              "Разрешите доступ к местоположению для этого сайта в настройках браузера.",
          )}
        </p>
      )}
      <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,9rem),1fr))] gap-2">
        {isDenied && geo?.canOpenAppSettings() ? (
          <Button variant="secondary" onClick={geo.openAppSettings}>
            {t("Открыть настройки")}
          </Button>
        ) : (
          <Button variant="secondary" disabled={isLooking} onClick={look}>
            {t(position ? "Уточнить" : "Ещё раз")}
          </Button>
        )}
        <Button disabled={!position || isLooking} onClick={sendLocationMessage}>
          <Send size={17} aria-hidden />
          {t("Отправить")}
        </Button>
      </div>
    </Sheet>
  );
}
