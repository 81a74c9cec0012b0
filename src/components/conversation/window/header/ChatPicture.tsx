import { Bookmark, Users } from "lucide-react";
import { Avatar, classes } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { type HeaderFacts, isLit } from "./facts";

/** The person with their aura, else the group's picture, else a sign of what the chat is. */
export function ChatPicture({ facts, size }: { facts: HeaderFacts; size: number }) {
  const { peer, group, isSaved } = facts;
  const side = { width: `${size / 16}rem`, height: `${size / 16}rem` };
  const Sign = isSaved ? Bookmark : Users;
  return (
    <AuraAvatar active={peer !== null && isLit(peer)} owner={peer} size={size}>
      {peer || group?.avatar_url ? (
        <span style={side}>
          <Avatar id={peer?.id ?? group?.id} avatarUrl={(peer ?? group)?.avatar_url} className="size-full" />
        </span>
      ) : (
        <span className={classes("grid place-items-center rounded-pill bg-surface-4")} style={side}>
          <Sign size={size * 0.45} aria-hidden />
        </span>
      )}
    </AuraAvatar>
  );
}
