/*
 * Draws what lies over the sticker page: the questions about files being added, and the one layer
 * that is open for a sticker or a pack. AddingLayers follows the step of the adding queue and
 * hands the answers back to it. OpenLayer picks a component by the layer's kind; the sticker and
 * pack layers read the shelf's view and write their changes back into it. Saving and deleting a
 * sticker run through the shared busy lock, while pack actions go outside it and deal with their
 * own outcome.
 */
import { useOwnClose } from "@/components/kit";
import { ImageCropper } from "@/components/media/cropper";
import { removePack, sharePack, tellRemoved } from "@/components/stickers/packs";
import { translate } from "@/platform/i18n";
import type { Point } from "@/platform/point";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { EffectKind, Sticker, StickerPack } from "@/server/api/records";
import { invalidateStickerIndex, isOwnPack } from "@/stores/stickers";
import type { AddingStickers } from "./adding";
import type { Busy } from "./busy";
import { PackActionsSheet, PackMenu } from "./PackActions";
import { StickerEffectOverlay } from "./StickerEffectOverlay";
import { StickerKeywordEditor } from "./StickerKeywordEditor";
import { StickerMacroSheet } from "./StickerMacroSheet";
import type { PackShelf } from "./shelf";

/**
 * Width asked of the cropper; with an aspect of 1 the sticker is to come out 512 by 512.
 */
const STICKER_PX = 512;

/** What is asked about the files that are being added. */
export function AddingLayers({ adding }: { adding: AddingStickers }) {
  const step = useStore(adding.step);
  // The step is also null while a file is uploading, so the sheet goes away between two files and
  // returns with the next one.
  if (!step) return null;
  const { ask, file, waiting } = step;
  // Animated files start here, since they are not cropped. A still image gets here after `crop`
  // has put the cut file into the same step.
  if (ask === "keyword") {
    return <StickerMacroSheet file={file} waiting={waiting} onAdd={adding.add} onDrop={adding.drop} />;
  }
  return (
    <ImageCropper
      file={file}
      aspect={1}
      outWidth={STICKER_PX}
      keepsTransparency
      onDone={adding.crop}
      onCancel={adding.drop}
    />
  );
}

/** What lies over the page: about one sticker of the open pack, or about one pack. */
export type Layer =
  | { kind: "effects" | "keyword"; sticker: Sticker }
  | { kind: "sheet"; packId: string }
  | { kind: "menu"; packId: string; at: Point };

interface OpenLayerProps {
  layer: Layer;
  shelf: PackShelf;
  busy: Busy;
  onSend: (sticker: Sticker, effect: EffectKind) => void;
  onClose: () => void;
}

export function OpenLayer(props: OpenLayerProps) {
  const { layer, onSend, onClose } = props;
  switch (layer.kind) {
    case "effects": {
      const { sticker } = layer;
      return (
        <StickerEffectOverlay
          sticker={sticker}
          onPick={(effect) => onSend(sticker, effect)}
          onClose={onClose}
        />
      );
    }
    case "keyword":
      return <KeywordLayer {...props} sticker={layer.sticker} />;
    // Both remaining kinds carry a packId. A new kind without one would fail to compile here until
    // it gets its own case.
    default:
      return <PackLayer {...props} layer={layer} />;
  }
}

function KeywordLayer({ sticker, shelf, busy, onClose }: OpenLayerProps & { sticker: Sticker }) {
  const close = useOwnClose(onClose);
  const { selected } = useStore(shelf.view);
  const { id } = sticker;
  // Null takes the sticker out, since flatMap drops an empty array: with a, b, c held and b
  // changed to null, a and c remain. A sticker replaces the old one in its place.
  const change = (next: Sticker | null) => {
    if (selected !== null) {
      shelf.changeStickers(selected, (held) =>
        held.flatMap((known) => (known.id === id ? (next ?? []) : known)),
      );
    }
    invalidateStickerIndex();
    close();
  };
  // The server is asked first. If it refuses, the error goes up to `busy.run`, which shows the
  // toast; the shelf stays as it was and the editor stays open.
  const save = async (keyword: string) => {
    await api.updateSticker(id, { keyword });
    change({ ...sticker, keyword });
  };
  const remove = async () => {
    await api.deleteSticker(id);
    change(null);
    toast.success(translate("Стикер удалён"));
  };
  return (
    <StickerKeywordEditor
      sticker={sticker}
      isBusy={useStore(busy.isBusy)}
      onSave={(keyword) => void busy.run(() => save(keyword), "Не удалось сохранить")}
      onDelete={() => void busy.run(remove, "Не удалось удалить")}
      onClose={onClose}
    />
  );
}

/**
 * Shows the new setting at once, before the server answers. A failure puts the opposite value back
 * and returns early, so that no success is announced.
 */
async function changeOpenAdd(shelf: PackShelf, { id }: StickerPack, isOpen: boolean): Promise<void> {
  shelf.changePack(id, { open_add: isOpen });
  try {
    await api.setStickerPackOpenAdd(id, isOpen);
  } catch (error) {
    shelf.changePack(id, { open_add: !isOpen });
    toastFailure(error, "Не удалось сохранить");
    return;
  }
  toast.success(
    isOpen
      ? translate("Теперь добавлять стикеры могут все, у кого есть набор")
      : translate("Добавлять стикеры можете только вы"),
  );
}

type PackLayerProps = OpenLayerProps & { layer: Extract<Layer, { packId: string }> };

function PackLayer({ layer, shelf, onClose }: PackLayerProps) {
  const { packs } = useStore(shelf.view);
  const pack = packs?.find(({ id }) => id === layer.packId);
  // The pack can leave the list while its layer is open, for example after a reload.
  if (!pack) return null;
  const { id, name } = pack;
  const isOwn = isOwnPack(pack);
  // Works with the id, name and ownership taken at drawing time, so it can go on after the layer
  // has closed. A falsy answer from `removePack` leaves the shelf untouched.
  const remove = async () => {
    onClose();
    if (!(await removePack({ id, name, isOwn }))) return;
    // Also moves the selection to the first pack left if this one was open, and asks for the list
    // again.
    shelf.dropPack(id);
    tellRemoved(isOwn);
  };
  const actions = {
    pack,
    onClose,
    onShare: () => {
      onClose();
      void sharePack({ id, name, kind: "sticker" });
    },
    onOpenAdd: (isOpen: boolean) => void changeOpenAdd(shelf, pack, isOpen),
    onRemove: () => void remove(),
  };
  return layer.kind === "menu" ? <PackMenu {...actions} at={layer.at} /> : <PackActionsSheet {...actions} />;
}
