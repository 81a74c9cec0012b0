/*
 * Asks whether the chosen messages go for the reader alone or for everybody, then deletes them
 * with a chance to undo. The keys are widened to whole albums and put in order before anything is
 * counted or decided. An answer closes the dialog, ends the selection and starts the deletion; a
 * ref carries that answer over to the moment when the focus is given back.
 */
import { useRef } from "react";
import type { OverlayProps } from "@/components/conversation/state";
import { Button, Dialog, DialogContent, DialogTitle } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { authorOf, type DeleteScope, deleteWithUndo, useOwnId } from "@/stores/conversation";
import { countRows, rowsInOrder, withAlbums } from "../doing/reading";
import { endSelection } from "../doing/selecting";
import { returnToField } from "../doing/writing";
import { ownRights } from "../menu/situation";

interface DeleteMessagesDialogProps {
  count: number;
  /** Offers to delete the messages for everybody, too. */
  mayDeleteForAll: boolean;
  /**
   * Doesn't close the dialog by itself: whoever passes it has to.
   */
  onDelete: (scope: DeleteScope) => void;
  onClose: () => void;
  /** The dialog gives the focus back, unless the event is cancelled. */
  onGone?: (event: Event) => void;
}

function DeleteMessagesDialog(props: DeleteMessagesDialogProps) {
  const { count: n, mayDeleteForAll, onDelete, onClose } = props;
  const t = useT();
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        role="alertdialog"
        withClose={false}
        className="wide:max-w-95"
        onCloseAutoFocus={props.onGone}
      >
        <DialogTitle className="text-center">
          {n > 1 ? t("Удалить сообщения: {n}?", { n }) : t("Удалить сообщение?")}
        </DialogTitle>
        <div className="grid gap-2">
          {mayDeleteForAll && (
            <Button variant="destructive" onClick={() => onDelete("all")}>
              {t("Удалить у всех")}
            </Button>
          )}
          <Button variant={mayDeleteForAll ? "secondary" : "destructive"} onClick={() => onDelete("me")}>
            {t("Удалить у себя")}
          </Button>
          <Button variant="ghost" onClick={onClose}>
            {t("Отмена")}
          </Button>
        </div>
      </DialogContent>
    </Dialog>
  );
}

/** For the messages of a selection. */
export default function DeleteQuestion({
  state,
  overlay: { keys },
  onClose,
}: OverlayProps<"delete-question">) {
  const ownId = useOwnId();
  const rows = rowsInOrder(state, withAlbums(state, keys));
  // One message by somebody else makes this false; only the "delete" right then still offers
  // deletion for everybody.
  const isOwn = rows.every((row) => authorOf(row) === ownId);
  // A ref and not state: `onGone` reads it while the dialog goes, and no redraw depends on it.
  const isDeleted = useRef(false);
  // `every` is true for no rows: the dialog would offer to delete nothing for everybody
  if (rows.length === 0) return null;
  return (
    <DeleteMessagesDialog
      count={countRows(rows)}
      mayDeleteForAll={isOwn || ownRights(state).includes("delete")}
      onClose={onClose}
      onGone={(event) => {
        // Cancelled: the selection and its bar are still there, so the dialog may give the focus
        // back as usual.
        if (!isDeleted.current) return;
        // the focus can't go back to the selection's bar, which has gone
        event.preventDefault();
        returnToField(state);
      }}
      onDelete={(scope) => {
        // Set before `onClose`, since the closing dialog leads to `onGone`, which reads it.
        isDeleted.current = true;
        onClose();
        endSelection(state);
        deleteWithUndo(
          state.chatId,
          rows.map(({ _key }) => _key),
          scope,
        );
      }}
    />
  );
}
