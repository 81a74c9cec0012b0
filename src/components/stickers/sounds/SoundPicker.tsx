/*
 * Shows the catalogue of notification sounds in a sheet, grouped by pack, where one can search,
 * listen and pick a sound or none. The picker owns the search text, the set of open groups and the
 * number of rows to draw; groupSounds filters and sorts, and Groups draws as much as that number
 * allows. Taps and holds on group headers are watched from one place around all groups, while each
 * sound row handles its own preview and choice.
 */
import { Check, ChevronDown, Square } from "lucide-react";
import { useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { Button, classes, IconButton, MaskIcon, restAtFirst, SearchField, Sheet } from "@/components/kit";
import { sharePack } from "@/components/stickers/packs";
import { watchHolds } from "@/platform/holding";
import { translateInContext, useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { NotificationSound } from "@/server/api/records";
import { useOwnProfile } from "@/stores/profile";
import { groupKeyOf, groupSounds, groupTitle, type SoundGroup } from "./groups";
import { useSoundPreview } from "./preview";
import { useList } from "./useList";

/**
 * The picker keeps no choice of its own: it marks whatever current says and reports picks through
 * onPick.
 */
export interface SoundPickerProps {
  title: string;
  /** Id of the sound that is chosen now. */
  current?: string | null;
  /** Name of the first row, which stands for no sound; silence unless set. */
  none?: string;
  /** null for none. The sheet stays: its caller closes it. */
  onPick: (sound: NotificationSound | null) => void;
  onClose: () => void;
}

/** Rows of the first screenful; more come as one scrolls. */
const FIRST_ROWS = 60;
/**
 * Rows are added this far before the end, so that scrolling seldom meets an empty bottom.
 */
const NEAR_END_PX = 600;
const HOLD_MS = 450;
const STILL_PX = 8;

/** All sounds by their packs: search, listen, choose one or none. */
export default function SoundPicker({ title, current, none, onPick, onClose }: SoundPickerProps) {
  const t = useT();
  const [catalogue] = useList(api.getNotificationSounds);
  const [search, setSearch] = useState("");
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(new Set());
  const [drawn, setDrawn] = useState(FIRST_ROWS);

  // Undefined while the catalogue loads, when nothing is chosen, or when the id isn't in the
  // catalogue; no group is opened then.
  const chosen = catalogue?.find(({ id }) => id === current);
  // Remembers for which sound the group was opened. Without it the group would spring open again
  // on the next render after the user closes it.
  const [openedFor, setOpenedFor] = useState<string | null>(null);
  // Set during render rather than in an effect, so React draws again at once and the closed group
  // never flashes. Setting openedFor makes the condition false on the second pass, which ends the
  // loop.
  if (chosen && openedFor !== chosen.id) {
    setOpenedFor(chosen.id);
    setExpanded(new Set([...expanded, groupKeyOf(chosen)]));
  }

  // Spaces alone don't count as a search. A real one opens every group and hides the row for no
  // sound.
  const isSearching = search.trim() !== "";
  // While the profile is missing, adult packs stay hidden.
  const withAdult = useOwnProfile()?.allow_adult === true;
  // Opening groups or drawing more rows leaves these inputs alone, so the catalogue isn't filtered
  // and sorted again for that.
  const groups = useMemo(
    () => groupSounds(catalogue ?? [], { search, current, withAdult }),
    [catalogue, search, current, withAdult],
  );
  // Copies the set first, as React compares by reference and would ignore a change inside the old
  // one.
  const toggle = (key: string) => {
    const next = new Set(expanded);
    // delete returns false when the key wasn't there, which means that the group was closed and
    // must be opened.
    if (!next.delete(key)) next.add(key);
    setExpanded(next);
  };
  return (
    <Sheet
      title={title}
      onClose={onClose}
      className="h-[80dvh] grid-rows-[auto_auto_minmax(0,1fr)] gap-3 overflow-hidden pb-0 wide:h-[min(86dvh,46rem)] wide:max-w-110 wide:pb-0"
    >
      <SearchField
        value={search}
        onValueChange={(text) => {
          setSearch(text);
          // Another search gives another list, so the count of drawn rows starts over.
          setDrawn(FIRST_ROWS);
        }}
        placeholder={t("Поиск по звукам и пакам")}
        aria-label={t("Поиск по звукам и пакам")}
        autoCapitalize="off"
        autoCorrect="off"
        spellCheck={false}
      />
      <div
        ref={restAtFirst}
        className="focus-inside -mx-edge overflow-y-auto wide:-mx-6 overscroll-contain pb-[calc(var(--sab)+12px)]"
        onScroll={({ currentTarget: { scrollTop, clientHeight, scrollHeight } }) => {
          // With a view of 700 px and 2600 px of content, more rows come once scrollTop passes
          // 1300, since 1300 + 700 = 2600 - 600.
          if (scrollTop + clientHeight > scrollHeight - NEAR_END_PX) setDrawn(drawn + FIRST_ROWS);
        }}
      >
        {!isSearching && <SoundPickerRow sound={null} none={none} isChosen={!current} onPick={onPick} />}
        {!catalogue && <Note>{t("Загрузка…")}</Note>}
        {catalogue && groups.length === 0 && (
          <Note>{isSearching ? t("Ничего не нашлось") : t("Каталог звуков пуст")}</Note>
        )}
        <Groups
          groups={groups}
          room={drawn}
          isOpen={(key) => isSearching || expanded.has(key)}
          onToggle={toggle}
          current={current}
          onPick={onPick}
        />
      </div>
    </Sheet>
  );
}

const Note = ({ children }: { children: string }) => (
  <p className="px-5 py-10 text-center text-row text-muted-foreground">{children}</p>
);

/**
 * The open state lives in the picker, since it also depends on the search; Groups only asks and
 * reports.
 */
interface GroupsProps extends Pick<SoundPickerProps, "current" | "onPick"> {
  groups: readonly SoundGroup[];
  /** How many rows are drawn. */
  room: number;
  isOpen: (key: string) => boolean;
  onToggle: (key: string) => void;
}

function Groups({ groups, room, isOpen, onToggle, current, onPick }: GroupsProps) {
  const frame = useRef<HTMLDivElement>(null);
  /** The group whose actions are open. */
  const [actionsOf, setActionsOf] = useState<string | null>(null);
  // Lets the watcher, which is set up once, call the newest onToggle. The one from the first
  // render would know only the first set of open groups.
  const toggle = useEffectEvent(onToggle);
  // The empty list of dependencies keeps one watcher for the component's life. What watchHolds
  // returns is handed to React as the cleanup.
  useEffect(
    () =>
      watchHolds(frame.current!, {
        target: "[data-group]",
        holdMs: HOLD_MS,
        stillPx: STILL_PX,
        holdsMouse: false,
        hasRightClick: true,
        onTap: (key) => toggle(key),
        // a right click also closes them; a finger's hold doesn't, since some phones report it twice
        onHold: (key, _, pointerType) =>
          setActionsOf((open) => (pointerType === "mouse" && open === key ? null : key)),
      }),
    [],
  );
  // The rows still to be drawn, counted down across the groups in order.
  let left = room;
  return (
    <div ref={frame}>
      {groups.map((group) => {
        if (left <= 0) return null;
        // An open group is cut to what is left. With 60 rows, a closed group leaves 59; an open
        // one of 100 sounds then shows 59.
        const sounds = isOpen(group.key) ? group.sounds.slice(0, left) : [];
        // The header counts as a row too, so the result may end at -1; the check above therefore
        // tests for zero or less.
        left -= sounds.length + 1;
        return (
          <section key={group.key}>
            <GroupHeader
              group={group}
              isOpen={isOpen(group.key)}
              withActions={actionsOf === group.key}
              onActionsClose={() => setActionsOf(null)}
            />
            {sounds.map((sound) => (
              <SoundPickerRow key={sound.id} sound={sound} isChosen={sound.id === current} onPick={onPick} />
            ))}
          </section>
        );
      })}
    </div>
  );
}

interface GroupHeaderProps {
  group: SoundGroup;
  isOpen: boolean;
  withActions: boolean;
  onActionsClose: () => void;
}

/**
 * The title button has no click handler: Groups' watcher finds it by data-group and handles taps
 * and holds.
 */
function GroupHeader({ group, isOpen, withActions, onActionsClose }: GroupHeaderProps) {
  const t = useT();
  const title = groupTitle(group);
  const share = () => {
    onActionsClose();
    // The id comes from a sound, not from the group's key, because the key falls back to the
    // pack's name when there is no id.
    const id = group.sounds[0]?.pack;
    if (id) void sharePack({ id, name: group.name, kind: "sound" });
    else toast.error(t("У этого пака нет ссылки"));
  };
  return (
    <header className="sticky top-0 z-10 bg-surface-2">
      <div className="flex min-h-11 items-center gap-1 pr-3 pl-5">
        <button
          type="button"
          aria-expanded={isOpen}
          data-group
          data-id={group.key}
          className="flex min-h-11 min-w-0 flex-1 items-center gap-2 text-left select-none"
        >
          <ChevronDown
            size={16}
            className={classes(
              "shrink-0 text-muted-foreground transition-transform duration-normal",
              !isOpen && "-rotate-90",
            )}
          />
          <span className="truncate text-row font-semibold">{title}</span>
          <span className="figures text-small text-muted-foreground">{group.sounds.length}</span>
        </button>
        {group.sounds[0]?.pack && (
          <IconButton
            label={t("Поделиться паком «{name}»", { name: title })}
            onClick={share}
            className="text-muted-foreground"
          >
            <MaskIcon name="share" size={[13, 15]} />
          </IconButton>
        )}
      </div>
      {withActions && (
        <div className="flex gap-2 px-5 pb-2.5">
          <Button size="small" onClick={share}>
            {t("Поделиться паком")}
          </Button>
          <Button size="small" variant="secondary" onClick={onActionsClose}>
            {t("Отмена")}
          </Button>
        </div>
      )}
    </header>
  );
}

interface SoundPickerRowProps {
  sound: NotificationSound | null;
  none?: string;
  isChosen: boolean;
  onPick: (sound: NotificationSound | null) => void;
}

/**
 * Draws a sound, or with null the row for no sound, whose play button is disabled but which can
 * still be chosen.
 */
function SoundPickerRow({ sound, none, isChosen, onPick }: SoundPickerRowProps) {
  const t = useT();
  // Every row has its own preview, so listening doesn't choose the sound; only the second button
  // calls onPick.
  const [isPlaying, togglePlay] = useSoundPreview(sound?.url);
  return (
    <div className={classes("flex min-h-12 items-center gap-1 px-3", isChosen && "bg-primary/10")}>
      <IconButton
        label={isPlaying ? t("Остановить") : t("Прослушать")}
        disabled={!sound}
        onClick={togglePlay}
        className="text-primary disabled:opacity-30"
      >
        {isPlaying ? <Square size={15} fill="currentColor" /> : <MaskIcon name="soundPlay" size={17} />}
      </IconButton>
      <button
        type="button"
        aria-pressed={isChosen}
        onClick={() => onPick(sound)}
        className="flex min-h-12 min-w-0 flex-1 items-center gap-2 pr-2 text-left text-row"
      >
        <span className="min-w-0 flex-1 truncate">
          {sound?.name ?? none ?? translateInContext("sounds", "Без звука")}
        </span>
        {isChosen && <Check size={18} className="shrink-0 text-primary" />}
      </button>
    </div>
  );
}
