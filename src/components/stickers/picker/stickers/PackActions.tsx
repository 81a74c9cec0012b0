/*
 * Shows what can be done with one pack, either as a sheet or as a menu at the point of a press.
 * Both wrap the same rows, so a change there reaches both, and they differ in the share label they
 * pass in. Whether the pack is one's own decides if the switch for open adding appears and how the
 * removing row reads. The rows just call back: closing after an action is left to the caller.
 */
import { Share2, Trash2, X } from "lucide-react";
import {
  Button,
  Dialog,
  DialogContent,
  DialogTitle,
  FullScreenLayer,
  focusSheet,
  type MenuCorner,
  SettingsRow,
  Switch,
  useOwnTaps,
} from "@/components/kit";
import { useMenuTapGuard } from "@/components/stickers/effects";
import { useT } from "@/platform/i18n";
import type { Point } from "@/platform/point";
import type { StickerPack } from "@/server/api/records";
import { isOwnPack } from "@/stores/stickers";

interface PackActionsProps {
  pack: StickerPack;
  onShare: () => void;
  /**
   * Gets the wanted new state. The switch shows pack.open_add and keeps no state here, so the
   * caller has to pass a changed pack for it to move.
   */
  onOpenAdd: (isOpen: boolean) => void;
  /** Deletes an own pack, leaves another. */
  onRemove: () => void;
  onClose: () => void;
}

function Rows({ pack, shareLabel, ...act }: Omit<PackActionsProps, "onClose"> & { shareLabel: string }) {
  const t = useT();
  // Ownership changes the wording and the icon of the last row, but both cases call the same
  // onRemove, which has to tell them apart itself.
  const isOwn = isOwnPack(pack);
  const label = t("Добавлять могут все, у кого есть набор");
  return (
    <>
      <SettingsRow icon={Share2} label={shareLabel} trailing={null} onClick={act.onShare} />
      {isOwn && (
        <SettingsRow
          label={label}
          hint={t("Менять и удалять стикеры можете только вы")}
          trailing={
            <Switch aria-label={label} checked={pack.open_add === true} onCheckedChange={act.onOpenAdd} />
          }
        />
      )}
      <SettingsRow
        icon={isOwn ? Trash2 : X}
        danger
        label={isOwn ? t("Удалить набор у всех") : t("Убрать из моих")}
        trailing={null}
        onClick={act.onRemove}
      />
    </>
  );
}

/** What can be done with the open pack. */
export function PackActionsSheet({ onClose, ...props }: PackActionsProps) {
  const t = useT();
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        withClose={false}
        onOpenAutoFocus={focusSheet}
        className="gap-1 px-0 outline-none wide:px-0 wide:pb-4"
      >
        <DialogTitle className="px-edge pb-2 text-center break-words">{props.pack.name}</DialogTitle>
        <Rows {...props} shareLabel={t("Поделиться набором")} />
        <Button variant="secondary" onClick={onClose} className="mx-edge mt-3">
          {t("Отмена")}
        </Button>
      </DialogContent>
    </Dialog>
  );
}

/**
 * Has to match the w-70 class of the menu panel (70 × 4 px), or the right edge is reckoned
 * wrongly.
 */
const MENU_PX = 280;
/**
 * The smallest gap to the left, top and right edges. In a window 390 wide, a press at x 300, y 100
 * gives left = min(276, 102) = 102 and top = max(8, -50) = 8.
 */
const EDGE_PX = 8;

/** Above the finger and a little to its left, within the window. */
export const placeMenu = ({ x, y }: Point, windowWidth: number): MenuCorner => ({
  left: Math.max(EDGE_PX, Math.min(x - 24, windowWidth - MENU_PX - EDGE_PX)),
  top: Math.max(EDGE_PX, y - 150),
});

/** The same actions, as a menu beside a pack's tab that is held. */
export function PackMenu({ at, onClose, ...props }: PackActionsProps & { at: Point }) {
  const t = useT();
  const ownTaps = useOwnTaps();
  const guard = useMenuTapGuard();
  return (
    <FullScreenLayer
      label={props.pack.name}
      level="popover"
      onCancel={onClose}
      {...ownTaps}
      onClick={onClose}
      onContextMenu={guard.viaContextMenu(onClose)}
      className="bg-transparent"
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: keeps presses from the layer */}
      <div
        data-state="open"
        onClick={(event) => event.stopPropagation()}
        style={placeMenu(at, window.innerWidth)}
        className="plate-raised popover-panel absolute w-70 overflow-hidden py-1.5"
      >
        <p className="truncate px-4 py-1.5 text-small font-medium text-muted-foreground">{props.pack.name}</p>
        <Rows {...props} shareLabel={t("Поделиться стикерпаком")} />
      </div>
    </FullScreenLayer>
  );
}
