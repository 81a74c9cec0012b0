/*
 * Lists people on the monitoring screens: who is online now, and who has the highest scores as
 * ranked by the caller. Both lists hand their users to Folded, which cuts a long list and calls
 * back for each row, and both build a row on PersonRow, which opens the person's profile on a
 * click. Neither list sorts, so the order on the page is the order received. OnlineUsersList also
 * needs a PaletteProvider above it.
 */
import { type ReactNode, useState } from "react";
import { useNavigate } from "react-router";
import { Avatar, asTextColor, Button } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { plural, useT } from "@/platform/i18n";
import type { OnlineUser, RatedUser } from "@/server/api/records";
import { auraColor } from "@/stores/profile";
import { useVibeLevels, vibeLevelFor } from "@/stores/vibe";
import { formatCount, formatUptime } from "./formats";
import { usePalette } from "./palette";

interface FoldedProps<T> {
  items: readonly T[];
  /** How many stand there at first. */
  most: number;
  empty: string;
  /**
   * The element returned must carry its own key, because Folded maps over the items without adding
   * one. The index counts from the start of the full list, so it can serve as a rank.
   */
  children: (item: T, index: number) => ReactNode;
}

/** The first of a long list; the rest on demand. */
function Folded<T>({ items, most, empty, children }: FoldedProps<T>) {
  const t = useT();
  // Kept here and not tied to the items, so an opened list stays open when fresh data arrives. It
  // is lost when the list becomes empty and the parent drops it, not by a mere change of items.
  const [isOpen, setOpen] = useState(false);
  // Comes after the hooks, which must run in the same order on every render, also when the list is
  // empty.
  if (items.length === 0) return <p className="py-4 text-center text-row text-muted-foreground">{empty}</p>;
  // The button appears only when something is held back: with most = 12, a list of 12 has none,
  // while one of 13 shows 12 rows and offers all 13.
  return (
    // columns as wide as the card: a long name would push the score out of it
    <div className="grid grid-cols-[minmax(0,1fr)] gap-1">
      <ul className="-mx-2 grid grid-cols-[minmax(0,1fr)]">
        {(isOpen ? items : items.slice(0, most)).map(children)}
      </ul>
      {items.length > most && (
        <Button variant="ghost" size="small" onClick={() => setOpen(!isOpen)}>
          {isOpen ? t("Свернуть") : t("Показать всех ({n})", { n: items.length })}
        </Button>
      )}
    </div>
  );
}

const Mark = ({ title, children }: { title?: string; children: string }) => (
  <span
    title={title}
    className="rounded-pill bg-ink/8 px-1.5 py-px text-tiny font-medium text-muted-foreground"
  >
    {children}
  </span>
);

/**
 * The name is encoded so that a slash or question mark in it stays part of one path segment.
 */
function PersonRow({ username, children }: { username: string; children: ReactNode }) {
  const navigate = useNavigate();
  return (
    <li>
      <button
        type="button"
        onClick={() => navigate(`/u/${encodeURIComponent(username)}`)}
        className="focus-inside flex w-full items-center gap-3 rounded-[12px] px-2 py-1.5 text-left hover:bg-ink/4 active:bg-ink/8"
      >
        {children}
      </button>
    </li>
  );
}

export function OnlineUsersList({ users }: { users: readonly OnlineUser[] }) {
  const t = useT();
  const palette = usePalette();
  // Parts that do not apply are false and are filtered out before joining. On screen with 2
  // devices for 3700 seconds gives "на экране · 2 устройства · 1 ч 1 мин". A single device is not
  // mentioned, and 0 seconds still reads "0 мин", because the type is tested and not the value.
  const lineOf = ({ active, devices, online_s }: OnlineUser) =>
    [
      t(active ? "на экране" : "в фоне"),
      devices > 1 && plural(devices, "{n} устройство", "{n} устройства", "{n} устройств"),
      typeof online_s === "number" && formatUptime(online_s),
    ]
      .filter(Boolean)
      .join(" · ");
  // Someone who hides their presence gets no active aura, yet the dot beside the name still shows
  // the true state, and a mark tells that it is hidden from others.
  return (
    <Folded items={users} most={12} empty={t("Сейчас никого нет.")}>
      {(user) => (
        <PersonRow key={user.id} username={user.username}>
          <AuraAvatar active={user.active && !user.hidden} owner={user} size={38}>
            <Avatar id={user.id} avatarUrl={user.avatar_url} className="size-9.5" />
          </AuraAvatar>
          <span className="grid min-w-0 flex-1 grid-cols-[minmax(0,1fr)]">
            <span className="flex flex-wrap items-center gap-x-1.5 text-row">
              <span
                aria-hidden
                className="size-2 shrink-0 rounded-pill"
                style={{ background: user.active ? palette.good : palette.axis }}
              />
              <span className="min-w-0 truncate">{user.username}</span>
              {user.role === "admin" && <Mark>{t("админ")}</Mark>}
              {user.role === "support" && <Mark>{t("поддержка")}</Mark>}
              {user.hidden && <Mark title={t("Прячет «в сети» от собеседников")}>{t("скрыт")}</Mark>}
            </span>
            <span className="figures text-small text-muted-foreground">{lineOf(user)}</span>
          </span>
        </PersonRow>
      )}
    </Folded>
  );
}

/**
 * The number in front is the position in the list received, plus one. Equal scores therefore get
 * different numbers, and a list in another order would be numbered wrongly.
 */
export function VibeRatingList({ users }: { users: readonly RatedUser[] }) {
  const t = useT();
  const levels = useVibeLevels();
  return (
    <Folded items={users} most={15} empty={t("Пока ни у кого нет баллов.")}>
      {(user, index) => {
        // A score may have no level. Then the colour stays undefined, the name and score keep the
        // normal text colour, and the line with the level's name is left out.
        const { level } = vibeLevelFor(user.vibe, levels);
        const color = level ? asTextColor(auraColor(level.color)) : undefined;
        return (
          <PersonRow key={user.id} username={user.username}>
            <span className="figures w-6 shrink-0 text-right text-small text-muted-foreground">
              {index + 1}
            </span>
            <Avatar id={user.id} avatarUrl={user.avatar_url} className="size-9 shrink-0" />
            <span className="grid min-w-0 flex-1 grid-cols-[minmax(0,1fr)]">
              <span className="flex items-center gap-1.5 text-row">
                <span className="min-w-0 truncate">{user.username}</span>
                {user.role === "admin" && <Mark>{t("админ")}</Mark>}
              </span>
              {level && (
                <span className="truncate text-small" style={{ color }}>
                  {t(level.name)}
                </span>
              )}
            </span>
            <span className="figures text-row font-semibold" style={{ color }}>
              {formatCount(user.vibe)}
            </span>
          </PersonRow>
        );
      }}
    </Folded>
  );
}
