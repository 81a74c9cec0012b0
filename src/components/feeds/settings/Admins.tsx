/*
 * Lists a channel's admins and lets them be removed or new ones be found by name. The list lives
 * in the feed's channel record, not in this component: it is read from the server on mount and
 * after each successful change, then patched into the record, which redraws the list. The search
 * keeps its own results, guarded against answers that arrive out of order.
 */
import { Shield, X } from "lucide-react";
import { useCallback, useEffect, useRef, useState } from "react";
import { IconButton, SearchField, useBusy } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import type { Feed } from "@/stores/feeds";

type Person = Pick<ProfileRecord, "id" | "username" | "is_bot">;

/**
 * Bots are marked, since they can be admins just like people.
 */
const nameOf = ({ username, is_bot }: Person): string => (is_bot ? `🤖 ${username}` : username);

/** Who publishes here besides the owner. */
export function Admins({ feed: { chatId, channel, patchChannel } }: { feed: Feed }) {
  const admins = useStore(channel, (record) => record?.admins);
  const [search, setSearch] = useState("");
  const [found, setFound] = useState<readonly Person[]>([]);
  const [isBusy, run] = useBusy();
  /** The last text searched for: answers to earlier ones are dropped. */
  const asked = useRef("");
  // A failed read gives null and leaves the list already held in place, without a message.
  const read = useCallback(async () => {
    const list = await api.getChannelAdmins(chatId).catch(() => null);
    if (list) patchChannel({ admins: list });
  }, [chatId, patchChannel]);
  useEffect(() => void read(), [read]);

  // The text is noted in asked before the request starts. If "an" is answered after "anna" was
  // typed, show compares the two and drops the late result.
  const look = (text: string) => {
    setSearch(text);
    asked.current = text;
    const show = (people: readonly Person[]) => asked.current === text && setFound(people);
    // Blank text clears the results without a request, and a failed search shows none.
    if (text.trim()) api.searchUsers(text).then(show, () => show([]));
    else setFound([]);
  };
  const add = async (person: Person) => {
    // Remembers the text at the click, to see after the request whether the user has typed on.
    const searched = asked.current;
    try {
      await api.setChannelAdmin(chatId, person.id, "add");
    } catch {
      toast.error(translate("Не удалось"));
      return;
    }
    // the next name may be typed already
    if (asked.current === searched) look("");
    toast.success(translate("{name} — админ", { name: person.username }));
    // Read again rather than patched by hand, because the rows also need the role.
    await read();
  };
  // Reports only failure; success shows by the row disappearing after the new read.
  const remove = async ({ id }: Person) => {
    try {
      await api.setChannelAdmin(chatId, id, "remove");
    } catch {
      toast.error(translate("Ошибка"));
      return;
    }
    await read();
  };
  return (
    <section className="grid min-w-0 gap-2">
      <h3 className="flex items-center gap-2 text-row font-semibold">
        <Shield size={18} aria-hidden />
        {translate("Админы")}
      </h3>
      <ul className="min-w-0">
        {admins?.map((admin) => (
          <li key={admin.id} className="flex min-h-11 items-center gap-3 text-row">
            <span className="min-w-0 truncate">{nameOf(admin)}</span>
            <span className="text-small text-muted-foreground">{admin.role}</span>
            {admin.role !== "owner" && (
              <IconButton
                label={translate("Убрать {name}", { name: admin.username })}
                disabled={isBusy}
                onClick={() => void run(() => remove(admin))}
                className="ml-auto size-9"
              >
                <X size={18} />
              </IconButton>
            )}
          </li>
        ))}
      </ul>
      <SearchField
        value={search}
        onValueChange={look}
        placeholder={translate("Добавить админа (или бота) по имени…")}
        aria-label={translate("Добавить админа (или бота) по имени…")}
      />
      {found.map((person) => (
        <button
          key={person.id}
          type="button"
          disabled={isBusy}
          onClick={() => void run(() => add(person))}
          className="press min-h-11 truncate rounded-input px-3 text-left text-row hover:bg-surface-3"
        >
          {nameOf(person)}
        </button>
      ))}
    </section>
  );
}
