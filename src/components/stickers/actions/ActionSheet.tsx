import { Sheet } from "@/components/kit";
import type { Action } from "@/server/api/records";
import ActionPicker from "./ActionPicker";

export interface ActionSheetProps {
  /** Says at whom the action will be aimed. */
  title: string;
  onClose: () => void;
  onPick: (action: Action) => void;
}

/** The actions in a sheet of their own, as high whatever the search finds; its caller closes it. */
export default function ActionSheet({ title, onClose, onPick }: ActionSheetProps) {
  return (
    <Sheet
      title={title}
      onClose={onClose}
      className="h-[70dvh] content-start gap-2 wide:h-[min(70dvh,36rem)]"
    >
      <ActionPicker onPick={onPick} />
    </Sheet>
  );
}
