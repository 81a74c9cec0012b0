import type { WindowState } from "@/components/conversation/state";
import type { ReactionPick } from "@/server/api/records";
import { sendReaction } from "@/stores/reactions";
import { getQuickReaction } from "@/stores/settings";

/** Puts a reaction, or takes it back; without one the user's quick one. */
export function react(
  { conversation }: WindowState,
  key: string,
  pick: ReactionPick = getQuickReaction(),
): void {
  const row = conversation.list.get()?.byKey.get(key);
  if (!row || row.delivery) return;
  void sendReaction(row.id, pick, (change) =>
    conversation.change(key, (held) => ({ ...held, reactions: change(held.reactions) })),
  );
}
