/*
 * A sheet with every reaction for one message, topped by a row that shows the quick reaction and
 * leads to the page where it is changed. Picks go straight to the caller, which also owns the open
 * state. The screen to come back to travels along in the navigation state, where
 * ProfileQuickReaction reads it.
 */
import { ChevronRight } from "lucide-react";
import { Dialog, DialogContent, DialogTitle, focusSheet } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import type { ReactionPick } from "@/server/api/records";
import { useQuickReaction } from "@/stores/settings";
import { ReactionGlyph } from "./ReactionGlyph";
import { ReactionPicker } from "./ReactionPicker";

/** A screen to come back to. */
export interface ReturnTarget {
  path: string;
  /**
   * Whatever that screen needs to restore itself; it is passed on and handed back without being
   * looked at.
   */
  state?: unknown;
}

export interface ReactionSheetProps {
  open: boolean;
  /** The caller closes the sheet. */
  onPick: (key: string, pick: ReactionPick) => void;
  onClose: () => void;
  returnTo?: ReturnTarget;
}

/** Every reaction for one message, and the way to choose the quick one. */
export default function ReactionSheet({ open, onPick, onClose, returnTo }: ReactionSheetProps) {
  const t = useT();
  const quick = useQuickReaction();
  // Closes the sheet before leaving, as the caller would otherwise still hold it open. Without a
  // `returnTo` the page is opened with no state.
  const change = () => {
    onClose();
    navigate("/profile/reactions", returnTo && { state: { returnTo } });
  };
  // Only closing is reported, since opening is up to the caller. `open` also goes to the picker as
  // `active`, so a closed sheet doesn't ask for packs.
  return (
    <Dialog open={open} onOpenChange={(isOpen) => isOpen || onClose()}>
      <DialogContent
        withClose={false}
        style={{ maxHeight: "75vh" }}
        className="gap-3 p-4 wide:p-4"
        onOpenAutoFocus={focusSheet}
      >
        <DialogTitle className="sr-only">{t("Реакции")}</DialogTitle>
        <button
          type="button"
          onClick={change}
          className="press flex min-h-11 flex-wrap items-center gap-x-2 rounded-input bg-surface-4/70 px-3 text-row"
        >
          <span className="min-w-0 flex-[1_1_9rem] text-left">{t("Двойной тап ставит")}</span>
          <span className="flex items-center gap-2">
            <ReactionGlyph pick={quick} size={20} />
            <span className="text-muted-foreground">{t("Изменить")}</span>
            <ChevronRight size={16} className="text-subtle-foreground" />
          </span>
        </button>
        <ReactionPicker onPick={onPick} active={open} />
      </DialogContent>
    </Dialog>
  );
}
