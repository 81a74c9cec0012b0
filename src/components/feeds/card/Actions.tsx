/*
 * Draws the row of buttons under a post: reactions, comments, sharing, editing and removing. What
 * is shown follows from the surroundings (Wall or channel, and the user's rights there) and from
 * how far the post and the rest of its album have got in being sent. The buttons do nothing to the
 * post themselves: they hand its `_key` to the `actions` of the surroundings.
 */
import { MessageCircle, Pencil, Share, SmilePlus, Trash2 } from "lucide-react";
import type { ReactNode } from "react";
import { classes } from "@/components/kit";
import { ReactionBar } from "@/components/stickers/reactions";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { authorOf } from "@/stores/conversation";
import { reactionKey } from "@/stores/settings";
import type { PostSurroundings } from "./context";
import { type PostRow, useSurroundings } from "./post";

interface ActionProps {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * The children are mostly bare icons, so the label serves both as the tooltip and as the name that
 * screen readers say.
 */
function Action({ label, onPress, disabled, className, children }: ActionProps) {
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      disabled={disabled}
      onClick={onPress}
      className={classes(
        "press touch-area figures inline-flex h-8 min-w-8 items-center justify-center gap-1.5 rounded-pill px-2 text-small font-medium text-muted-foreground hover:bg-ink/6 disabled:opacity-50",
        className,
      )}
    >
      {children}
    </button>
  );
}

/** On the Wall the menu has this entry; posts that aren't published yet have no menu, so they show the button. */
const mayEdit = ({ isWall, isManager }: PostSurroundings, { content, poll, delivery }: PostRow): boolean =>
  (delivery ? true : !isWall && isManager) && !poll && Boolean(content?.trim());

/**
 * On the Wall an admin may remove any post and an author their own. In a channel being the author
 * isn't enough: it takes a manager.
 */
const mayRemove = ({ isWall, isManager, isWallAdmin, ownId }: PostSurroundings, post: PostRow): boolean =>
  isWall ? isWallAdmin || authorOf(post) === ownId : isManager;

/** What one can do with a post; `posts` are all of its album. */
export function Actions({ posts, post }: { posts: readonly PostRow[]; post: PostRow }) {
  const surroundings = useSurroundings();
  const { actions, isWall, channel, mayReact } = surroundings;
  const { _key: key, reactions, comments_count = 0 } = post;
  // Concerns this post alone, while the two below look at the whole album. Any `delivery`, failed
  // or still under way, turns off the buttons for reactions and comments.
  const isUnknown = post.delivery !== undefined;
  // One failed part is enough to hide sharing, editing and removing for the whole album.
  const hasFailed = posts.some(({ delivery }) => delivery?.state === "failed");
  // Sharing waits for every part of the album; editing and removing don't, so they can be there
  // while a post is still being sent.
  const isPublished = posts.every(({ delivery }) => !delivery);
  // Wraps a press and checks the right when it happens. The buttons stay enabled for those who may
  // not react, so that they learn from the message why nothing happens. It returns a handler,
  // which is why the reaction bar below calls the result at once.
  const react = (act: () => void) => () => {
    if (mayReact) act();
    else toast.error(translate("Подпишитесь, чтобы реагировать"));
  };
  // Works on reactions that the post already has; a key that isn't among them does nothing, and a
  // new reaction comes through `openReactions`. The chosen key replaces whatever `key` the entry
  // carried, so the action gets the same one that the bar reported.
  const toggle = (chosen: string) => {
    const entry = reactions?.find((reaction) => reactionKey(reaction) === chosen);
    if (entry) actions.react(key, { ...entry, key: chosen });
  };
  // The comments button disappears only where a channel says `comments_enabled: false`. While the
  // channel or that field is missing, the button stays, and on the Wall the setting isn't asked.
  // Editing needs two things: `actions.edit` must exist, and `mayEdit` must agree, which it
  // doesn't for a poll or for a text of nothing but spaces.
  return (
    <footer className="-mx-1 flex flex-wrap items-center gap-1">
      <ReactionBar reactions={reactions} onToggle={(chosen) => react(() => toggle(chosen))()} />
      <Action
        label={translate("Добавить реакцию")}
        disabled={isUnknown}
        onPress={react(() => actions.openReactions(key))}
      >
        <SmilePlus size={18} />
      </Action>
      {(isWall || channel?.comments_enabled !== false) && (
        <Action
          label={translate("Комментарии")}
          disabled={isUnknown}
          onPress={() => actions.openComments(key)}
        >
          <MessageCircle size={18} />
          {comments_count}
        </Action>
      )}
      {!hasFailed && (
        // not at the right edge on phones, where the button to the newest post floats
        <span className="flex items-center wide:ml-auto">
          {isPublished && (
            <Action label={translate("Поделиться постом")} onPress={() => actions.share(key)}>
              <Share size={18} />
            </Action>
          )}
          {actions.edit && mayEdit(surroundings, post) && (
            <Action label={translate("Изменить пост")} onPress={() => actions.edit?.(key)}>
              <Pencil size={17} />
            </Action>
          )}
          {mayRemove(surroundings, post) && (
            <Action label={translate("Удалить пост")} onPress={() => actions.remove(key)}>
              <Trash2 size={17} />
            </Action>
          )}
        </span>
      )}
    </footer>
  );
}
