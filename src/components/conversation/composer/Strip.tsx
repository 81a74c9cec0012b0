import { X } from "lucide-react";
import type { ReactNode } from "react";
import { IconButton } from "@/components/kit";
import { keepFocus } from "./pressing";

interface StripProps {
  icon?: ReactNode;
  title?: ReactNode;
  children?: ReactNode;
  /** The name of the closing button. */
  closeLabel: string;
  onClose: () => void;
}

/** Something that goes with the message, above the field: what it answers, changes or sounds like. */
export function Strip({ icon, title, children, closeLabel, onClose }: StripProps) {
  return (
    <div className="flex items-center gap-3 py-1 pr-1 pl-3 text-small">
      {icon}
      <div className="min-w-0 flex-1 border-l-2 border-primary pl-2.5">
        <p className="truncate font-semibold text-primary">{title}</p>
        {children}
      </div>
      <IconButton label={closeLabel} {...keepFocus} onClick={onClose} className="text-muted-foreground">
        <X size={18} />
      </IconButton>
    </div>
  );
}
