/*
 * Asks the server for the voters of one option when it opens, and shows a spinner until they come,
 * then the count with the list, or a line saying that there are none. A failure shows a toast and
 * closes the sheet. A tap on a voter closes it, too, and opens the profile.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { Avatar, DialogDescription, Sheet, Spinner } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { PollOption, PollVoters } from "@/server/api/records";

export interface PollVotersSheetProps {
  postId: string;
  option: PollOption;
  onClose: () => void;
  openProfile?: (userId: string) => void;
}

/** Who chose an option of an open poll. */
export default function PollVotersSheet({ postId, option, onClose, openProfile }: PollVotersSheetProps) {
  // null means still loading; a reply without voters is an empty list and gets its own text.
  const [reply, setReply] = useState<PollVoters | null>(null);
  // An effect event sees the latest onClose without being a dependency: PollBlock passes a new
  // function at each drawing, which would otherwise ask the server again.
  const fail = useEffectEvent((error: unknown) => {
    toastFailure(error, "Не удалось загрузить");
    onClose();
  });
  useEffect(() => {
    // Cleared when the sheet closes or the option changes, so a late reply or failure isn't
    // applied to what is shown by then.
    let isWanted = true;
    api.pollVoters(postId, option.id).then(
      ({ count = 0, voters = [] }) => isWanted && setReply({ count, voters }),
      (error) => isWanted && fail(error),
    );
    return () => {
      isWanted = false;
    };
  }, [postId, option.id]);
  return (
    <Sheet title={option.text} onClose={onClose} className="gap-3 [--sheet-most:70dvh]">
      {reply && (
        <DialogDescription className="figures -mt-3">
          {translate("Голосов: {n}", { n: reply.count })}
        </DialogDescription>
      )}
      {!reply && (
        <p role="status" aria-label={translate("Загрузка…")} className="grid place-items-center py-6">
          <Spinner />
        </p>
      )}
      {reply?.voters.length === 0 && (
        <p className="py-4 text-center text-row text-muted-foreground">
          {translate("Этот вариант пока никто не выбрал")}
        </p>
      )}
      <ul className="-mx-2">
        {reply?.voters.map(({ id, username, avatar_url }) => (
          <li key={id}>
            <button
              type="button"
              disabled={!openProfile}
              onClick={() => {
                onClose();
                openProfile?.(id);
              }}
              className="press flex min-h-12 w-full items-center gap-3 rounded-input px-2 text-left text-row font-medium hover:bg-ink/6"
            >
              <Avatar id={id} avatarUrl={avatar_url} className="size-8" />
              <span className="truncate">{username}</span>
            </button>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
