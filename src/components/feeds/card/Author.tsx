/*
 * Draws the head of a post: a button that names who speaks, the marks the post carries, and a
 * button for its menu. A channel that the post was forwarded from goes before the sender, both in
 * what is shown and in where a press leads. The presses go to the actions of the surroundings, so
 * nothing is remembered here.
 */
import { MoreHorizontal, RadioTower } from "lucide-react";
import type { ReactNode } from "react";
import { Avatar, CachedMediaImage, IconButton } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { mediaUrl } from "@/server/api";
import type { MessageSender } from "@/server/api/records";
import { type PostRow, useSurroundings } from "./post";

/**
 * Without a title the span has no tooltip, as with the mark of a hidden post.
 */
const Mark = ({ title, children }: { title?: string; children: ReactNode }) => (
  <span
    title={title}
    className="figures shrink-0 rounded-pill bg-surface-4 px-2 py-0.5 text-tiny font-semibold text-muted-foreground"
  >
    {children}
  </span>
);

/** The channel that a post on the Wall comes from. */
function Origin({ channel }: { channel: NonNullable<PostRow["forwarded_chat"]> }) {
  // A channel without a picture gets an icon of the same size, so the name beside it doesn't
  // shift.
  return (
    <>
      {channel.avatar_url ? (
        <CachedMediaImage src={mediaUrl(channel.avatar_url)} className="size-8 shrink-0 rounded-avatar" />
      ) : (
        <span className="grid size-8 shrink-0 place-items-center rounded-avatar bg-surface-4 text-muted-foreground">
          <RadioTower size={16} />
        </span>
      )}
      <span className="min-w-0">
        <span className="block truncate text-row font-semibold">{channel.name}</span>
        <span className="block text-tiny text-muted-foreground">{translate("канал")}</span>
      </span>
    </>
  );
}

/** Who speaks on the Wall, what the post is marked as, and its menu. */
export function Author({ post, sender }: { post: PostRow; sender: MessageSender }) {
  const { actions } = useSurroundings();
  const { forwarded_chat: channel, wall_safe, wall_hidden } = post;
  // The menu is missing as long as the post has a delivery, be it under way or failed. It opens by
  // the post's _key, whereas a channel or a profile opens by its own id.
  return (
    <header className="flex items-center gap-2">
      <button
        type="button"
        onClick={() =>
          channel ? actions.openChannel(channel.id, channel.name) : actions.openProfile(sender.id)
        }
        className="press touch-area mr-auto flex min-w-0 items-center gap-2.5 text-left"
      >
        {channel ? (
          <Origin channel={channel} />
        ) : (
          <>
            <Avatar id={sender.id} avatarUrl={sender.avatar_url} className="size-8" />
            <span className="truncate text-row font-semibold">{sender.username}</span>
          </>
        )}
      </button>
      {wall_safe && <Mark title={translate("Контент 4+")}>4+</Mark>}
      {wall_hidden && <Mark>{translate("скрыт")}</Mark>}
      {!post.delivery && (
        <IconButton
          label={translate("Действия")}
          onClick={() => actions.openMenu(post._key)}
          className="-my-1 -mr-2 size-9 text-muted-foreground"
        >
          <MoreHorizontal size={20} />
        </IconButton>
      )}
    </header>
  );
}
