/*
 * Picks what stands for a chat: a peer always gets an Avatar, a group only if it has a picture
 * address, anything else an icon.
 */
import { Bookmark, Users } from "lucide-react";
import { Avatar } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { type HeaderFacts, isLit } from "./facts";

/** The person with their aura, else the group's picture, else a sign of what the chat is. */
export function ChatPicture({ facts, size }: { facts: HeaderFacts; size: number }) {
  const { peer, group, isSaved } = facts;
  // In spacing units of a quarter of the size: 42 gives 10.5 units, which is 42px where a unit is
  // 4px.
  const side = `calc(var(--spacing) * ${size / 4})`;
  const square = { width: side, height: side };
  const Sign = isSaved ? Bookmark : Users;
  return (
    <AuraAvatar active={peer !== null && isLit(peer)} owner={peer} size={size}>
      {peer || group?.avatar_url ? (
        <span style={square}>
          <Avatar id={peer?.id ?? group?.id} avatarUrl={(peer ?? group)?.avatar_url} className="size-full" />
        </span>
      ) : (
        <span className="grid place-items-center rounded-avatar bg-surface-4" style={square}>
          <Sign size={size * 0.45} aria-hidden />
        </span>
      )}
    </AuraAvatar>
  );
}
