import type { ReactNode } from "react";
import { Avatar } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import type { ChatParticipant, ProfileRecord } from "@/server/api/records";

interface PersonRowProps {
  person: ChatParticipant | ProfileRecord;
  /** Beside the name. */
  tag?: string;
  disabled?: boolean;
  /** Without it there is nothing to press. */
  onPress?: () => void;
  /** Buttons and signs at the end. */
  children?: ReactNode;
}

const AVATAR_PX = 40;

/** A person in a list. Further buttons stand beside the row's own button, not in it. */
export function PersonRow({ person, tag, disabled, onPress, children }: PersonRowProps) {
  const { id, username, avatar_url, is_online = false } = person;
  const content = (
    <>
      <AuraAvatar active={is_online} owner={person} size={AVATAR_PX}>
        <Avatar id={id} avatarUrl={avatar_url} />
      </AuraAvatar>
      <span className="min-w-0 flex-1 truncate text-row font-medium">{username}</span>
      {tag && <span className="shrink-0 text-small text-muted-foreground">{tag}</span>}
    </>
  );
  const look = "flex min-h-14 min-w-0 flex-1 items-center gap-3 py-1.5 pr-2 pl-4 text-left";
  return (
    <li className="flex items-center gap-1 pr-2">
      {onPress ? (
        <button
          type="button"
          disabled={disabled}
          onClick={onPress}
          className={`focus-inside hover:bg-ink/4 active:bg-ink/8 disabled:opacity-50 ${look}`}
        >
          {content}
        </button>
      ) : (
        <span className={look}>{content}</span>
      )}
      {children}
    </li>
  );
}
