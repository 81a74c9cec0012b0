/*
 * Lets the user go from a list of packs into one of them, or search, and choose a sound there. The
 * stored pack, the sounds known so far and the search text together decide which view is drawn: a
 * status line, the packs or the sounds. The sound being heard is kept here, above the list,
 * because the list is mounted anew with each change of the search and would lose it.
 */
import { useState } from "react";
import { IconButton, MaskIcon, SearchField, Spinner } from "@/components/kit";
import { usePlayedSound } from "@/components/stickers/sounds";
import { useT } from "@/platform/i18n";
import { readStored, writeStored } from "@/platform/storage";
import type { NotificationSound } from "@/server/api/records";
import { useOwnProfile } from "@/stores/profile";
import { useScrollMemory } from "../scroll-memory";
import { findSounds, LOOSE, offeredPacks, packOf } from "./offer";
import { SoundList } from "./SoundList";

/** Holds the name of the pack opened last. */
const STORAGE_KEY = "sound_pack";

/** The sounds, or why there are none yet. */
export type SoundsToChoose = readonly NotificationSound[] | "loading" | "failed";

interface SoundsTabProps {
  /**
   * A string here is a state, not a list; the body tells them apart by `typeof`.
   */
  sounds: SoundsToChoose;
  selectedId: string | null;
  onSelect: (sound: NotificationSound | null) => void;
}

/** A sound for the next message, from one of the user's packs. */
export function SoundsTab({ sounds, selectedId, onSelect }: SoundsTabProps) {
  const t = useT();
  // Read once, at mounting. It may name a pack that has since gone, so it is checked against the
  // packs before use.
  const [chosen, setChosen] = useState(() => readStored(STORAGE_KEY));
  const [search, setSearch] = useState("");
  const [heard, setHeard] = useState<NotificationSound | null>(null);
  // Clearing `heard` in the callback turns the row's stop button back into a play button.
  usePlayedSound(heard?.url ?? null, () => setHeard(null));

  const known = typeof sounds === "string" ? [] : sounds;
  // Sounds for adults need an explicit true: a profile that hasn't loaded counts as a no.
  const packs = offeredPacks(known, useOwnProfile()?.allow_adult === true);
  // While the sounds load there are no packs, so nothing is open; `chosen` keeps its value, and
  // the pack opens as soon as it is known.
  const open = chosen !== null && packs.has(chosen) ? chosen : null;
  // Spaces alone aren't a search. A real one looks through the open pack, or through all offered
  // packs if none is open; in that case each row also names its pack.
  const isFinding = search.trim() !== "";
  // The group of loose sounds has a name of the program's own, which is translated; other packs
  // keep the name they were given.
  const titleOf = (pack: string) => (pack === LOOSE ? t(LOOSE) : pack);
  const enter = (pack: string | null) => {
    // going back to the list (null) keeps the stored pack: it opens again the next time
    if (pack !== null) writeStored(STORAGE_KEY, pack, "account");
    setChosen(pack);
    // Otherwise the words that led to a pack would go on filtering its sounds.
    setSearch("");
  };

  // Says how far the search reaches, and serves as the field's accessible name as well.
  const placeholder = open === null ? t("Поиск звука по всем пакам…") : t("Поиск звука…");
  return (
    <>
      <header className="grid shrink-0 gap-1 px-1 pt-1 pb-1.5">
        {open !== null && (
          <div className="flex items-center gap-1">
            <IconButton label={t("К пакам")} onClick={() => enter(null)} className="size-8">
              <MaskIcon name="back" size={[7, 13]} />
            </IconButton>
            <h3 className="truncate text-row font-semibold">{titleOf(open)}</h3>
          </div>
        )}
        <SearchField
          value={search}
          onValueChange={setSearch}
          placeholder={placeholder}
          aria-label={placeholder}
        />
      </header>
      {typeof sounds === "string" ? (
        <p
          role="status"
          className="flex items-center justify-center gap-2 py-8 text-row text-muted-foreground"
        >
          {sounds === "loading" && <Spinner />}
          {t(sounds === "loading" ? "Загрузка…" : "Не удалось загрузить список")}
        </p>
      ) : open === null && !isFinding ? (
        <PackList packs={packs} titleOf={titleOf} onOpen={enter} />
      ) : (
        <SoundList
          key={`${open}:${search}`}
          memoryKey={isFinding ? null : `sounds:${open}`}
          sounds={findSounds(packs.get(open ?? "") ?? [...packs.values()].flat(), search)}
          noteOf={open === null ? (sound) => titleOf(packOf(sound)) : undefined}
          selectedId={selectedId}
          onSelect={onSelect}
          heardId={heard?.id ?? null}
          onHear={setHeard}
        />
      )}
    </>
  );
}

interface PackListProps {
  /**
   * Drawn in the map's own order, with the number of sounds beside each name.
   */
  packs: ReadonlyMap<string, readonly NotificationSound[]>;
  titleOf: (pack: string) => string;
  onOpen: (pack: string) => void;
}

function PackList({ packs, titleOf, onOpen }: PackListProps) {
  const t = useT();
  // A key apart from those of the packs, "sounds:" and a name: coming back from a pack finds the
  // list where it was left.
  const scroll = useScrollMemory("sounds");
  return (
    <div ref={scroll.attach} className="min-h-0 flex-1 overflow-y-auto overscroll-contain pb-(--panel-foot)">
      {packs.size === 0 && (
        <p className="py-8 text-center text-row text-muted-foreground">{t("Звуков пока нет")}</p>
      )}
      {[...packs].map(([pack, { length }]) => (
        <button
          key={pack}
          type="button"
          onClick={() => onOpen(pack)}
          className="flex min-h-11 w-full items-center gap-2 rounded-input px-3 text-left text-row hover:bg-ink/6"
        >
          <span className="min-w-0 flex-1 truncate">{titleOf(pack)}</span>
          <span className="figures text-small text-muted-foreground">{length}</span>
          <MaskIcon name="chevron" size={[5, 10]} className="text-muted-foreground" />
        </button>
      ))}
    </div>
  );
}
