/*
 * Edits the title and artist of one track in a dialog that stands open for as long as it is
 * mounted. Both fields start from the given caption and live in local state, so nothing reaches
 * the caller before a save. The button and Enter in the artist field share one save path, which
 * trims both texts. Saving does not close the dialog: the caller has to unmount it.
 */
import { type KeyboardEvent, useState } from "react";
import { Button, Dialog, DialogContent, DialogFooter, DialogTitle, Input, Label } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Caption } from "./Saving";

const LONGEST = 200;

interface TrackCaptionDialogProps {
  value: Caption;
  onSave: (caption: Caption) => void;
  onClose: () => void;
}

export function TrackCaptionDialog({ value, onSave, onClose }: TrackCaptionDialogProps) {
  const t = useT();
  // Read on mount only: a later change of "value" does not replace what has been typed.
  const [title, setTitle] = useState(value.title);
  const [artist, setArtist] = useState(value.artist);
  const isBlank = title.trim() === "";
  // Enter gets here past the disabled button, so the blank check is repeated. An empty artist is
  // allowed.
  const save = () => {
    if (!isBlank) onSave({ title: title.trim(), artist: artist.trim() });
  };
  const saveByEnter = ({ key, nativeEvent }: KeyboardEvent) => {
    // While an input method is composing, Enter accepts its suggestion and must not save a
    // half-written name.
    if (key === "Enter" && !nativeEvent.isComposing) save();
  };
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent withClose={false}>
        <DialogTitle>{t("Подпись трека")}</DialogTitle>
        <div className="grid gap-3">
          <Label className="grid gap-1.5">
            {t("Название")}
            <Input
              value={title}
              maxLength={LONGEST}
              onChange={(event) => setTitle(event.target.value)}
              autoComplete="off"
              enterKeyHint="next"
            />
          </Label>
          <Label className="grid gap-1.5">
            {t("Исполнитель")}
            <Input
              value={artist}
              maxLength={LONGEST}
              onChange={(event) => setArtist(event.target.value)}
              onKeyDown={saveByEnter}
              autoComplete="off"
              enterKeyHint="done"
            />
          </Label>
        </div>
        <DialogFooter>
          <Button variant="secondary" onClick={onClose}>
            {t("Отмена")}
          </Button>
          <Button disabled={isBlank} onClick={save}>
            {t("Сохранить")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}
