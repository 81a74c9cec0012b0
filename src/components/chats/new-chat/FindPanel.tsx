/*
 * Draws the search tab: a box for sharing one's own profile, the search field, and what was found,
 * people first and channels after them. The text lives in the form above, and the finds for it
 * come back as a prop, so nothing is fetched here. Picking a row calls onPerson or onChannel, and
 * the dialog opens the chat.
 */
import { Megaphone } from "lucide-react";
import { AvatarFallback, AvatarRoot, Button } from "@/components/kit";
import { plural, useT } from "@/platform/i18n";
import { shareProfileLink, tellShared } from "@/platform/links";
import type { ChannelRecord } from "@/server/api/records";
import type { DialogFinds } from "./dialog-search";
import type { PanelProps } from "./form";
import { EmptyNote, Result } from "./Result";
import { StickySearch } from "./StickySearch";

/**
 * Without a name there is no link to share, so the button is disabled while ownName is undefined
 * or empty.
 */
function ShareBox({ ownName }: { ownName: string | undefined }) {
  const t = useT();
  return (
    <div className="mb-3 grid justify-items-start gap-3 rounded-card bg-surface-3 p-4 text-small">
      <p>
        {t(
          "Поиска по людям нет. Чтобы начать переписку, отправьте человеку ссылку на свой профиль — она откроется у него прямо в OVK.",
        )}
      </p>
      <Button
        size="small"
        disabled={!ownName}
        onClick={() => ownName && void shareProfileLink(ownName).then(tellShared)}
      >
        {t("Поделиться профилем")}
      </Button>
    </div>
  );
}

function channelNote({ subscribers_count = 0, username }: ChannelRecord, kind: string): string {
  const readers = plural(subscribers_count, "{n} подписчик", "{n} подписчика", "{n} подписчиков");
  return [kind, readers, ...(username ? [`@${username}`] : [])].join(" · ");
}

/**
 * Array.from splits by code points, so an emoji made of a surrogate pair isn't cut in half as
 * name[0] would do. An empty name gives "?".
 */
const firstLetter = (name: string): string => Array.from(name)[0]?.toUpperCase() ?? "?";

interface FindPanelProps extends PanelProps {
  finds: DialogFinds;
  ownName: string | undefined;
  /** The person whose chat is being opened. */
  startingId: string | null;
  /**
   * The row marked by startingId can still be pressed: the dialog's startWith ignores picks while
   * one is being opened.
   */
  onPerson: (id: string) => void;
  onChannel: (channel: ChannelRecord) => void;
}

/** People and channels by their names. */
export function FindPanel({ form, change, finds, ownName, startingId, onPerson, onChannel }: FindPanelProps) {
  const t = useT();
  const { people, channels } = finds;
  return (
    <>
      <ShareBox ownName={ownName} />
      <StickySearch
        text={form.text}
        label={t("Ник человека или название канала")}
        onChange={(text) => change({ text })}
      />
      {people.length + channels.length === 0 ? (
        <EmptyNote>
          {finds.text ? t("Ничего не найдено") : t("Введите ник человека или название канала")}
        </EmptyNote>
      ) : (
        <ul>
          {people.map(({ id, username, is_bot }) => (
            <Result
              key={id}
              picture={
                <AvatarRoot aria-hidden>
                  <AvatarFallback>{firstLetter(username)}</AvatarFallback>
                </AvatarRoot>
              }
              name={username}
              isBot={is_bot}
              isBusy={startingId === id}
              onPick={() => onPerson(id)}
            />
          ))}
          {channels.map((channel) => (
            <Result
              key={channel.id}
              picture={
                <span className="grid size-10 shrink-0 place-items-center rounded-avatar bg-surface-4">
                  <Megaphone size={20} aria-hidden />
                </span>
              }
              name={channel.name}
              note={channelNote(channel, t("канал"))}
              onPick={() => onChannel(channel)}
            />
          ))}
        </ul>
      )}
    </>
  );
}
