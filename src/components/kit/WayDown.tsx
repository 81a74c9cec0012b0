import { ChevronDown } from "lucide-react";
import { IconButton } from "./Button";
import { Badge } from "./marks";

const MOST_SHOWN = 99;

interface WayDownProps {
  /** For screen readers; contains the number as well. */
  label: string;
  /** How much has come there meanwhile. */
  missed: number;
  onClick: () => void;
  className?: string;
}

/** Leads to the end of a long list. The number is placed in the nearest positioned element around it. */
export function WayDown({ label, missed, onClick, className }: WayDownProps) {
  return (
    <>
      <IconButton label={label} variant="pill" onClick={onClick} className={className}>
        <ChevronDown size={22} />
      </IconButton>
      {missed > 0 && (
        <Badge aria-hidden="true" className="pointer-events-none absolute -top-2 right-0">
          {missed > MOST_SHOWN ? `${MOST_SHOWN}+` : missed}
        </Badge>
      )}
    </>
  );
}
