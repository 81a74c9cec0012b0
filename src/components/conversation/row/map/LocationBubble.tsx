/*
 * Shows a shared place as a small map that is the trigger of a menu, with a caption line below it.
 * The coordinates go straight to the preview, while the menu's entries are built by a geo module
 * that is loaded once the bubble is mounted. Choosing an entry opens a map link outside or copies
 * the coordinates.
 */
import { MapPin } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { Menu, MenuItem } from "@/components/kit";
import { copyText } from "@/platform/files";
import { loadGeo } from "@/platform/geo";
import { openExternalLink } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { OWN_MENU } from "../presses";
import { MapTilePreview } from "./MapTilePreview";

/**
 * Taken from the loader, so the type follows whatever the module exports.
 */
type Geo = Awaited<ReturnType<typeof loadGeo>>;

interface LocationBubbleProps {
  lat: number;
  lng: number;
  /** Stands at the end of the last line. */
  children?: ReactNode;
}

/** A place that somebody shared; a tap offers to look at it in a map service. */
export function LocationBubble({ lat, lng, children }: LocationBubbleProps) {
  // Null until the module has arrived; the links and the copy entry both wait for it.
  const [geo, setGeo] = useState<Geo | null>(null);
  useEffect(() => {
    loadGeo().then(setGeo, () => {}); // without it there are only fewer entries
  }, []);
  // The toast waits for the copy to succeed. A failure is swallowed here, as the caller drops the
  // promise.
  const copy = (coords: string) =>
    copyText(coords).then(
      () => toast.success(translate("Координаты скопированы")),
      () => {},
    );
  // React passes events of the open menu up to this element even if it is drawn elsewhere in the
  // page; `OWN_MENU` keeps those from the message, but lets it be held or drawn aside by the map.
  return (
    <div {...OWN_MENU} className="w-60 max-w-full pt-0.5">
      <Menu
        align="start"
        trigger={
          <button
            type="button"
            aria-label={translate("Открыть геопозицию в картах")}
            className="press block max-w-full overflow-hidden rounded-[12px]"
          >
            <MapTilePreview lat={lat} lng={lng} width={240} height={150} />
          </button>
        }
      >
        {geo?.mapLinks(lat, lng).map(({ label, url }) => (
          <MenuItem key={url} onSelect={() => openExternalLink(url)}>
            {label}
          </MenuItem>
        ))}
        {geo && (
          <MenuItem onSelect={() => void copy(geo.formatCoords(lat, lng))}>
            {translate("Скопировать координаты")}
          </MenuItem>
        )}
      </Menu>
      <div className="mt-1 flex flex-wrap items-center justify-end gap-1 text-small font-medium">
        <MapPin size={14} />
        <span className="flex-auto">{translate("Геопозиция")}</span>
        {children}
      </div>
    </div>
  );
}
