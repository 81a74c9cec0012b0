/*
 * Joins the pack strip, the sticker grid and the layers above them into one tab. The desk supplies
 * the shared parts: the shelf holds packs, selection and stickers, busy runs requests and tells if
 * one is running, and adding takes chosen files. What is kept here is just the state of the view:
 * the naming form, the editing switch and the open layer. A tap in the grid sends a sticker or,
 * while editing, opens its keyword; holds and pack actions open a layer.
 */
import { useEffect, useRef, useState } from "react";
import { Button } from "@/components/kit";
import { takeFiles } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api, askUntilAnswered } from "@/server/api";
import type { EffectKind, Sticker } from "@/server/api/records";
import { isOwnPack, packChanges, rememberPickedSticker } from "@/stores/stickers";
import { useSoftStyle } from "@/stores/theme";
import type { StickerDesk } from "./desk";
import { type Layer, OpenLayer } from "./layers";
import { NewPackForm } from "./NewPackForm";
import { PackStrip } from "./PackStrip";
import { StickerGrid } from "./StickerGrid";

interface StickersTabProps {
  desk: StickerDesk;
  onSelect: (sticker: Sticker, effect?: EffectKind) => void;
  onDraw?: () => void;
}

/** The user's stickers: sending them, and making packs of them without leaving the chat. */
export function StickersTab({ desk: { shelf, busy, adding }, onSelect, onDraw }: StickersTabProps) {
  const t = useT();
  const isSoft = useSoftStyle();
  const { packs, selected, stickers, havePacksFailed, haveStickersFailed } = useStore(shelf.view);
  const isBusy = useStore(busy.isBusy);
  const [isNaming, setNaming] = useState(false);
  const [isEditOn, setEditOn] = useState(false);
  // One value for all layers, so opening one replaces another and two can't be open together.
  const [layer, setLayer] = useState<Layer | null>(null);
  const files = useRef<HTMLInputElement>(null);

  useEffect(() => {
    shelf.open();
    // Opens the shelf again after each change to the packs. The returned function ends the
    // subscription on unmount or when the shelf is replaced.
    return packChanges.subscribe(() => shelf.open());
  }, [shelf]);

  const isIncomplete = havePacksFailed || haveStickersFailed;
  // Asks again for as long as either part is marked as failed. Once both flags clear, the effect
  // is cleaned up and no new asking starts.
  useEffect(() => (isIncomplete ? askUntilAnswered(shelf.loadMissing) : undefined), [shelf, isIncomplete]);

  // Undefined for the recent stickers and before anything is selected, so the strip then gets
  // neither editing nor pack actions.
  const pack = packs?.find(({ id }) => id === selected);
  const isOwn = pack !== undefined && isOwnPack(pack);
  // The switch keeps its position when another pack is opened, but counts only for an own one.
  // With it on, tapping a sticker in someone else's pack still sends it.
  const isEditing = isEditOn && isOwn;
  // Used by a plain tap, which gives no effect, and by the open layer, which may. The layer is
  // closed first, so none stays open over the chat.
  const send = (sticker: Sticker, effect?: EffectKind) => {
    setLayer(null);
    rememberPickedSticker(sticker);
    onSelect(sticker, effect);
  };

  const form = isNaming && (
    <NewPackForm
      isBusy={isBusy}
      onCancel={() => setNaming(false)}
      onCreate={(name) =>
        busy.run(async () => {
          const { id } = await api.createStickerPack(name);
          // Comes after the request, so a failure leaves the form open with the typed name.
          setNaming(false);
          // Awaited before the toast, so success is announced once the list has been loaded again
          // with the new pack's id.
          await shelf.reloadPackList(id);
          toast.success(t("Набор создан — теперь добавьте стикеры"));
        }, "Не удалось создать набор")
      }
    />
  );
  // Catches both null, when no list has arrived, and an empty list. The note tells them apart, and
  // the button to create a pack appears only for the empty list.
  if (!packs?.length) {
    const note = packs
      ? t("Наборов пока нет")
      : havePacksFailed
        ? t("Не удалось загрузить паки")
        : t("Загрузка стикеров…");
    return (
      <div className="flex min-h-0 flex-1 flex-col">
        {form}
        <div className="grid flex-1 content-center justify-items-center gap-3 pb-(--panel-foot) text-row text-muted-foreground">
          {note}
          {packs && !isNaming && <Button onClick={() => setNaming(true)}>{t("Создать набор")}</Button>}
        </div>
      </div>
    );
  }
  return (
    <>
      {form}
      <PackStrip
        packs={packs}
        selected={selected}
        isSoft={isSoft}
        onSelect={shelf.select}
        onNew={() => setNaming(true)}
        onDraw={onDraw}
        edit={isOwn ? { isOn: isEditOn, onToggle: () => setEditOn(!isEditOn) } : undefined}
        onActions={pack && (() => setLayer({ kind: "sheet", packId: pack.id }))}
        onMenu={(packId, at) => setLayer({ kind: "menu", packId, at })}
      />
      {selected !== null && (
        <StickerGrid
          selected={selected}
          stickers={stickers}
          hasFailed={haveStickersFailed}
          isLocked={pack?.adult_locked === true}
          isSoft={isSoft}
          isEditing={isEditing}
          isBusy={isBusy}
          onTap={(sticker) => (isEditing ? setLayer({ kind: "keyword", sticker }) : send(sticker))}
          onHold={(sticker) => setLayer({ kind: "effects", sticker })}
          onAdd={isOwn || pack?.open_add ? () => files.current?.click() : undefined}
        />
      )}
      <input
        ref={files}
        type="file"
        accept="image/*,video/*"
        multiple
        hidden
        onChange={(event) => adding.start(takeFiles(event))}
      />
      {layer && (
        <OpenLayer layer={layer} shelf={shelf} busy={busy} onSend={send} onClose={() => setLayer(null)} />
      )}
    </>
  );
}
