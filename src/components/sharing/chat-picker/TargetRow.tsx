/*
 * Draws one target of the picker as a button: its picture, its title and, where several can be
 * chosen, a round mark. It keeps no state: the sheet tells it whether it is selected or disabled,
 * and hears of a tap through `onChoose`.
 */
import { Megaphone, Users } from "lucide-react";
import { Avatar, classes, MaskIcon } from "@/components/kit";
import type { ForwardTarget } from "./targets";

/** The same signs as in the chat list. */
const SIGNS = {
  wall: <MaskIcon name="navWall" size={17} />,
  saved: <MaskIcon name="navSaved" size={17} />,
  channel: <Megaphone size={17} />,
  group: <Users size={17} />,
};

function TargetPicture({ target: { id, kind, peerId, avatar } }: { target: ForwardTarget }) {
  // A direct chat goes to `Avatar` even without a picture of its own, as `SIGNS` has no entry for
  // that kind. Other kinds get their sign when they have no avatar.
  if (kind === "direct" || avatar) {
    return <Avatar id={peerId ?? id} avatarUrl={avatar} className="size-8" />;
  }
  const ground = kind === "saved" ? "bg-accent text-accent-foreground" : "bg-surface-4 text-foreground";
  return (
    <span className={classes("grid size-8 shrink-0 place-items-center rounded-avatar", ground)}>
      {SIGNS[kind]}
    </span>
  );
}

export function TargetRow(props: {
  target: ForwardTarget;
  /** Absent where a tap picks at once. */
  isSelected?: boolean;
  isDisabled: boolean;
  onChoose: () => void;
}) {
  // Undefined and false differ here: with undefined React leaves `aria-pressed` out and no mark is
  // drawn, while false gives an unpressed toggle with an empty ring.
  const { target, isSelected } = props;
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      disabled={props.isDisabled}
      onClick={props.onChoose}
      className="flex min-h-12 w-full items-center gap-3 rounded-input px-3 py-2 text-left hover:bg-surface-3 active:bg-surface-3 disabled:opacity-50"
    >
      <TargetPicture target={target} />
      <span className="min-w-0 flex-1 truncate text-row font-medium">{target.title}</span>
      {isSelected !== undefined && (
        <span
          className={classes(
            "grid size-[22px] shrink-0 place-items-center rounded-pill border-2",
            isSelected ? "border-primary bg-primary text-primary-foreground" : "border-ink/25",
          )}
        >
          {isSelected && (
            <svg viewBox="0 0 12 12" className="size-3 fill-none stroke-current stroke-2" aria-hidden>
              <path d="M2.5 6.5 5 9l4.5-5.5" strokeLinecap="round" strokeLinejoin="round" />
            </svg>
          )}
        </span>
      )}
    </button>
  );
}
