/*
 * Picks the picture for a chat's row. A wall gets its tile, a group or channel its own image or
 * else an icon, and any other chat the other person's avatar inside an aura that is active while
 * they are online.
 */
import { Megaphone, Users } from "lucide-react";
import { Avatar, CachedMediaImage } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { mediaUrl } from "@/server/api";
import type { Chat, ChatParticipant } from "@/server/api/records";
import { IconTile, TabTile } from "./marks";
import { isGroupLike, shownMembers } from "./title";

const SIZE_PX = 40;

export function ChatPicture(props: { chat: Chat; members: readonly ChatParticipant[]; userId: string }) {
  const { chat, members, userId } = props;
  if (chat.kind === "wall") return <TabTile id="wall" />;
  if (isGroupLike(chat)) {
    if (chat.avatar_url) {
      return (
        <CachedMediaImage
          src={mediaUrl(chat.avatar_url)}
          className="size-10 shrink-0 rounded-avatar object-cover"
        />
      );
    }
    return <IconTile>{chat.kind === "channel" ? <Megaphone size={20} /> : <Users size={20} />}</IconTile>;
  }
  // the loaded members don't say who is online: the chat's own record does
  const peer = chat.participants?.find(({ id }) => id !== userId);
  // Just the first shown member is needed for a chat between two. While there is none, the chat's
  // id stands in and the avatar has no image URL.
  const shown = shownMembers(members, userId)[0];
  return (
    <AuraAvatar active={peer?.is_online === true} owner={peer} size={SIZE_PX}>
      <Avatar id={shown?.id ?? chat.id} avatarUrl={shown?.avatar_url} />
    </AuraAvatar>
  );
}
