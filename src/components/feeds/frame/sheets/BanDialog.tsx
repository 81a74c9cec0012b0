/*
 * Asks for a ban's length and reason, then hands the post and both texts to `banWallAuthor`. A
 * true answer closes the dialog; a false one leaves it open with what was typed, ready for another
 * try.
 */
import { type FormEvent, useState } from "react";
import {
  Button,
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  Input,
  Label,
} from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Row } from "@/stores/conversation";
import { banWallAuthor } from "../moderation";

/** For how long somebody may not write on the Wall, and why. */
export function BanDialog({ post, onClose }: { post: Row; onClose: () => void }) {
  const t = useT();
  const [hours, setHours] = useState("24");
  // Set on the first render only, so later renders don't overwrite what the moderator has typed.
  const [reason, setReason] = useState(() => t("Нарушение правил"));
  const [isBusy, setBusy] = useState(false);
  const question = t("Запретить {name} писать на Стену. На сколько часов? Пусто — навсегда.", {
    name: post.sender?.username ?? "",
  });
  const submit = async (event: FormEvent) => {
    event.preventDefault();
    // A submit that arrives while the request is running ends here, after the browser's own page
    // load has been prevented.
    if (isBusy) return;
    setBusy(true);
    // `hours` goes on as text, so an emptied field arrives as an empty string and not as 0. After
    // success the form stays busy, since it is about to close.
    if (await banWallAuthor(post, hours, reason)) onClose();
    else setBusy(false);
  };
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent>
        <form onSubmit={submit} className="grid gap-5">
          <DialogHeader>
            <DialogTitle>{question}</DialogTitle>
          </DialogHeader>
          <Input
            aria-label={question}
            inputMode="decimal"
            value={hours}
            onChange={({ target }) => setHours(target.value)}
          />
          <div className="grid gap-2">
            <Label htmlFor="ban-reason">{t("Причина (увидит пользователь)")}</Label>
            <Input id="ban-reason" value={reason} onChange={({ target }) => setReason(target.value)} />
          </div>
          <DialogFooter>
            <Button type="button" variant="secondary" onClick={onClose}>
              {t("Отмена")}
            </Button>
            <Button type="submit" variant="destructive" disabled={isBusy}>
              {t("Запретить")}
            </Button>
          </DialogFooter>
        </form>
      </DialogContent>
    </Dialog>
  );
}
