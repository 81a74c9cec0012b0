/*
 * Shows who has read a message and who reacted to it with what. The sheet loads both lists from
 * the server when it opens and goes from loading to either the lists or a failure notice. The
 * default export ties it to a window: it turns the row's key into a message id and lets a tap on a
 * person close the sheet and open the profile.
 */
import { type ReactNode, useEffect, useState } from "react";
import type { OverlayProps } from "@/components/conversation/state";
import { Avatar, Sheet } from "@/components/kit";
import { ReactionGlyph } from "@/components/stickers/reactions";
import { cachedDateFormat, formatClockTime, isSameDay } from "@/platform/dates";
import { currentLanguage, useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { PersonHit, ReactionPick } from "@/server/api/records";
import { openUserProfile } from "../doing/people";
import { readRow } from "../doing/reading";

type Person = Pick<PersonHit, "id" | "username" | "avatar_url">;

interface Viewers {
  readers: ReadonlyArray<Person & { read_at: string }>;
  /**
   * Somebody with two reactions stands under both, and so counts as two in the sheet and gets two
   * rows there.
   */
  reactions: ReadonlyArray<{ pick: Partial<ReactionPick>; users: readonly Person[] }>;
}

/** Fails when the reply does not say who has read the message: an empty list would be a wrong answer. */
async function loadViewers(messageId: string): Promise<Viewers> {
  // Both lists are checked, so a reply with readers but no reactions list fails as a whole.
  const { read_by, reactions } = await api.messageViewers(messageId);
  if (!Array.isArray(read_by) || !Array.isArray(reactions)) throw new Error("Unreadable viewers");
  return {
    readers: read_by,
    reactions: reactions.map(({ users = [], ...pick }) => ({ pick, users: users as unknown as Person[] })),
  };
}

/** The time alone for today, else with its day. */
function formatViewTime(value: string): string {
  // Read today at 14:05, only the time is shown; read yesterday, the day and short month stand
  // before it.
  const time = formatClockTime(value);
  if (isSameDay(value, Date.now())) return time;
  return `${cachedDateFormat(currentLanguage(), { day: "numeric", month: "short" }, "viewDay", value)} ${time}`;
}

interface MessageViewersSheetProps {
  messageId: string;
  onClose: () => void;
  onOpenProfile: (userId: string) => void;
}

/** Who has read a message, and who put which reaction. */
export function MessageViewersSheet({ messageId, onClose, onOpenProfile }: MessageViewersSheetProps) {
  const t = useT();
  // null while loading. Both null and "failed" draw the status line, and only "failed" is truthy,
  // which picks its words.
  const [viewers, setViewers] = useState<Viewers | "failed" | null>(null);
  useEffect(() => {
    // Each run of the effect has its own flag: a reply that comes after the sheet has closed, or
    // after the id has changed, is dropped instead of being shown for the wrong message.
    let isWanted = true;
    loadViewers(messageId).then(
      (loaded) => isWanted && setViewers(loaded),
      () => isWanted && setViewers("failed"),
    );
    return () => {
      isWanted = false;
    };
  }, [messageId]);
  // The sheet closes before the profile opens, so that closing can't act on what the profile has
  // just put up.
  const open = (id: string) => {
    onClose();
    onOpenProfile(id);
  };
  return (
    <Sheet title={t("Просмотры и реакции")} onClose={onClose} style={{ maxHeight: "75dvh" }}>
      {viewers === null || viewers === "failed" ? (
        <p role="status" className="py-8 text-center text-row text-muted-foreground">
          {t(viewers ? "Не удалось загрузить" : "Загрузка…")}
        </p>
      ) : (
        <div className="focus-inside -mx-2 grid gap-4">
          <Section
            title={t("Прочитали")}
            count={viewers.readers.length}
            empty={t("Пока никто. Тех, кто скрыл статус «в сети», здесь не будет.")}
          >
            {viewers.readers.map((reader) => (
              <PersonRow key={reader.id} person={reader} onOpen={open}>
                {formatViewTime(reader.read_at)}
              </PersonRow>
            ))}
          </Section>
          <Section
            title={t("Реакции")}
            count={viewers.reactions.reduce((sum, { users }) => sum + users.length, 0)}
            empty={t("Реакций нет")}
          >
            {viewers.reactions.flatMap(({ pick, users }) =>
              users.map((user) => (
                <PersonRow key={`${pick.key ?? pick.emoji} ${user.id}`} person={user} onOpen={open}>
                  <ReactionGlyph pick={pick} size={24} />
                </PersonRow>
              )),
            )}
          </Section>
        </div>
      )}
    </Sheet>
  );
}

/**
 * `count` alone decides between rows and `empty`. With 3 the heading reads "Реакции · 3"; with 0
 * it is the bare title, and the children are left out.
 */
function Section(props: { title: string; count: number; empty: string; children: ReactNode }) {
  const { title, count } = props;
  return (
    <section className="grid gap-1">
      <h3 className="figures px-2 text-small font-semibold text-muted-foreground">
        {count > 0 ? `${title} · ${count}` : title}
      </h3>
      {count > 0 ? props.children : <p className="px-2 text-row">{props.empty}</p>}
    </section>
  );
}

/**
 * The children are what stands at the end of the row: a time for readers, a glyph for reactions.
 */
function PersonRow(props: { person: Person; onOpen: (id: string) => void; children: ReactNode }) {
  const { id, username, avatar_url } = props.person;
  return (
    <button
      type="button"
      onClick={() => props.onOpen(id)}
      className="press flex min-h-13 w-full items-center gap-3 rounded-[14px] px-2 py-1.5 text-left hover:bg-surface-3"
    >
      <Avatar id={id} avatarUrl={avatar_url} className="size-10" />
      <span className="min-w-0 flex-1 truncate text-row">{username}</span>
      <span className="figures shrink-0 text-small text-muted-foreground">{props.children}</span>
    </button>
  );
}

export default function ViewersOfMessage({ state, overlay: { key }, onClose }: OverlayProps<"viewers">) {
  // The row may be gone while the overlay still names its key; then nothing is drawn and nothing
  // is loaded.
  const row = readRow(state, key);
  return (
    row && (
      <MessageViewersSheet
        messageId={row.id}
        onClose={onClose}
        onOpenProfile={(id) => openUserProfile(state, id)}
      />
    )
  );
}
