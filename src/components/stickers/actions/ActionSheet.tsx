import { Dialog, DialogContent, DialogTitle, focusSheet } from "@/components/kit";
import type { Action } from "@/server/api/records";
import ActionPicker from "./ActionPicker";

export interface ActionSheetProps {
  /** Says at whom the action will be aimed. */
  title: string;
  onClose: () => void;
  onPick: (action: Action) => void;
}

/** The actions in a sheet of their own; its caller closes it. */
export default function ActionSheet({ title, onClose, onPick }: ActionSheetProps) {
  return (
    <Dialog open onOpenChange={onClose}>
      {/* as high whatever the search finds */}
      <DialogContent
        onOpenAutoFocus={focusSheet}
        className="outline-none h-[70dvh] grid-rows-[auto_minmax(0,1fr)] gap-3 overflow-hidden pb-0 wide:h-[min(70dvh,36rem)] wide:pb-0"
      >
        <DialogTitle className="truncate pr-9">{title}</DialogTitle>
        <div className="-mx-1 overflow-y-auto overscroll-contain px-1 pt-1 pb-[calc(var(--sab)+20px)] wide:pb-6">
          <ActionPicker onPick={onPick} />
        </div>
      </DialogContent>
    </Dialog>
  );
}
