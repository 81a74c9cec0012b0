/*
 * Wraps the picker of actions in a scrolling box whose position is handled by useScrollMemory
 * under the key "actions".
 */
import { ActionPicker } from "@/components/stickers/actions";
import type { Action } from "@/server/api/records";
import { useScrollMemory } from "./scroll-memory";

/** What one can do to somebody. */
export function ActionsTab({ onSelect }: { onSelect: (action: Action) => void }) {
  // attach must sit on the element that scrolls, here the outer div.
  const scroll = useScrollMemory("actions");
  return (
    <div ref={scroll.attach} className="min-h-0 flex-1 overflow-y-auto overscroll-contain pb-(--panel-foot)">
      <ActionPicker compact onPick={onSelect} />
    </div>
  );
}
