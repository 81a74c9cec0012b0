/*
 * Shows packs, recent emoji and standard groups in one scrolled list, or the search results in its
 * place. Presses are heard by the frame around the list, not by the cells: standard ones by their
 * `data-code`, custom ones through the hold watcher by their `data-custom`. A press normally ends
 * in `onPick`, but while an emoji is being bound, a standard one goes into the edit strip instead.
 * Packs, groups and uploads live in shared stores; the edited emoji belongs to this picker.
 */
import { type MouseEvent, useEffect, useEffectEvent, useRef, useState } from "react";
import { classes, SearchField } from "@/components/kit";
import { takeFiles } from "@/platform/files";
import { watchHolds } from "@/platform/holding";
import { currentLanguage, useT } from "@/platform/i18n";
import { isMotionReduced } from "@/platform/motion";
import { useStore } from "@/platform/store";
import { askUntilAnswered } from "@/server/api";
import { type EmojiPack, emojiPacks } from "@/stores/stickers";
import type { PickedEmoji } from "../StickerPicker";
import { useScrollMemory } from "../scroll-memory";
import { EditBar } from "./EditBar";
import { EmojiGrid } from "./EmojiGrid";
import { EmojiEditing } from "./editing";
import { GroupSection, GroupTitle } from "./GroupSection";
import { emojiFromCode, emojiGroups, findEmoji, loadEmojiGroups } from "./groups";
import { PackCreator } from "./PackCreator";
import { PackSection } from "./PackSection";
import { addEmoji, fetchEmojiPacks } from "./packs";
import { useRecentEmoji } from "./recent";
import { RECENT_SECTION, SectionTabs } from "./SectionTabs";
import { useColumns } from "./useColumns";

const HOLD_MS = 550;
const JUMP_AIR_PX = 4;
/**
 * Sent as the text of a custom emoji that is bound to no standard one.
 */
const PLAIN = "🙂";

interface EmojiPickerProps {
  onPick: (emoji: string, custom?: PickedEmoji) => void;
  /** Off shows the user's own emoji alone. */
  standard?: boolean;
  /** Gives it its height. */
  className?: string;
}

/** The user's own packs, the emoji picked last and all standard ones. */
export function EmojiPicker({ onPick, standard = true, className }: EmojiPickerProps) {
  const t = useT();
  // The initializer makes one object per mounted picker, so an edit survives renders and is gone
  // when the picker is closed.
  const [editing] = useState(() => new EmojiEditing());
  const edit = useStore(editing.edit);
  const packs = useStore(emojiPacks);
  /** Whether `packs` are the server's answer; null while it is awaited. */
  const [havePacksCome, setPacksCome] = useState<boolean | null>(null);
  const groups = useStore(emojiGroups);
  const [recent, remember] = useRecentEmoji();
  const [search, setSearch] = useState("");
  const [frame, columns] = useColumns();
  const files = useRef<HTMLInputElement>(null);
  // The pack whose add button was pressed last. One hidden file input serves all packs, so its
  // change handler learns from here where the pictures go.
  const [filledPack, setFilledPack] = useState<EmojiPack | null>(null);

  useEffect(
    () =>
      askUntilAnswered(async () => {
        try {
          await fetchEmojiPacks();
          setPacksCome(true);
        } catch (error) {
          // False still ends the wait: the scroll place can be restored even though no packs came.
          // Null would hold it back.
          setPacksCome(false);
          // Passed on so that `askUntilAnswered` learns of the failure.
          throw error;
        }
      }),
    [],
  );
  // Without standard emoji the groups are never asked for here, and the effect has nothing to
  // undo.
  useEffect(() => (standard ? askUntilAnswered(loadEmojiGroups) : undefined), [standard]);

  // Reads the latest `packs` and `onPick` although the effect below keeps its first callbacks, so
  // new packs don't make the watcher start again.
  const pickCustom = useEffectEvent((id: string) => {
    const item = packs.flatMap(({ items }) => items).find((known) => known.id === id);
    if (!item) return;
    const { file_url: url, repaint } = item;
    // An item with `emoji` "" is picked as 🙂 along with its id and url; `repaint` is left out
    // altogether when it is not set.
    onPick(item.emoji || PLAIN, { id, url, ...(repaint && { repaint }) });
  });
  useEffect(
    () =>
      watchHolds(frame.current!, {
        target: "[data-custom]",
        holdMs: HOLD_MS,
        hasRightClick: true,
        // Asks the store at the moment of the press, as the `packs` of the first render would be
        // out of date here. Only emoji in the user's own packs can be held; `editing.open` checks
        // the same.
        canHold: (id) =>
          emojiPacks.get().some(({ mine, items }) => mine && items.some((item) => item.id === id)),
        onTap: (id) => pickCustom(id),
        onHold: (id) => editing.open(id),
      }),
    [frame, editing],
  );
  const pickStandard = ({ target }: MouseEvent) => {
    // The press may land on the picture inside a button, so the button is looked for upwards.
    // Custom cells and the gaps between cells have no `data-code` and end at the next line.
    const { code } = (target as HTMLElement).closest<HTMLElement>("[data-code]")?.dataset ?? {};
    if (!code) return;
    // The emoji becomes the text of the binding: it is neither picked nor remembered as recent.
    if (edit?.mode === "bind") {
      editing.write(emojiFromCode(code));
      return;
    }
    onPick(emojiFromCode(code));
    remember(code);
  };

  // Null means that nothing is searched: the search is blank, the groups are not loaded, or
  // standard emoji are off. An empty array means a search that found nothing, and shows the
  // message for it.
  const found = standard ? findEmoji(groups ?? [], search, currentLanguage()) : null;
  const isFinding = found !== null;
  // the place isn't restored before the own packs are there: they stand on top and would move it
  const isPlaced = packs.length > 0 || havePacksCome !== null;
  // The two forms of the picker keep their places under separate keys, since their lists differ in
  // height. Null stands for no place to keep, as during a search.
  const scroll = useScrollMemory(isFinding || !isPlaced ? null : standard ? "emoji" : "emoji:custom");
  const jump = (section: string) => {
    const area = scroll.current;
    // Pack ids go into the selector, so they are escaped: a quote or backslash in one would break
    // it.
    const target = area?.querySelector<HTMLElement>(`[data-section="${CSS.escape(section)}"]`);
    if (!area || !target) return;
    const behavior = isMotionReduced() ? "auto" : "smooth";
    // With a section at 300 the list scrolls to 296, which leaves a little air above its title.
    area.scrollTo({ top: target.offsetTop - JUMP_AIR_PX, behavior });
  };
  const shownGroups = standard ? (groups ?? []) : [];
  const shownRecent = standard ? recent : [];
  // `relative` makes the scrolled area the parent that `offsetTop` is measured from in `jump`;
  // without it the sections would be measured from some element further out.
  const area = "relative h-full overflow-y-auto overscroll-contain pb-(--panel-foot)";

  return (
    <div className={classes("flex flex-col", className)}>
      <input
        ref={files}
        type="file"
        accept="image/png,image/jpeg,image/webp"
        multiple
        hidden
        onChange={(event) => {
          const chosen = takeFiles(event);
          // `addEmoji` returns at once when no file was chosen or another upload is still running.
          if (filledPack) void addEmoji(filledPack, chosen);
        }}
      />
      <EditBar editing={editing} standard={standard} />
      {standard && (
        <SearchField
          value={search}
          onValueChange={setSearch}
          placeholder={t("Найти эмодзи")}
          aria-label={t("Найти эмодзи")}
          className="mx-1 mt-1 shrink-0"
        />
      )}
      {!isFinding && (
        <SectionTabs packs={packs} hasRecent={shownRecent.length > 0} groups={shownGroups} onJump={jump} />
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the buttons in it are pressed */}
      <div ref={frame} onClick={pickStandard} className="min-h-0 flex-1">
        {isFinding ? (
          <div key="found" className={area}>
            {found.length === 0 && (
              <p className="py-8 text-center text-row text-muted-foreground">{t("Ничего не найдено")}</p>
            )}
            <EmojiGrid codes={found} columns={columns} />
          </div>
        ) : (
          <div key="all" ref={scroll.attach} data-emoji-area className={area}>
            {packs.map((pack) => (
              <PackSection
                key={pack.id}
                pack={pack}
                columns={columns}
                editedId={edit?.item.id}
                onAdd={() => {
                  // Set before the dialog opens, so that the pack is known by the time files are
                  // chosen.
                  setFilledPack(pack);
                  files.current?.click();
                }}
              />
            ))}
            <PackCreator />
            {!standard && havePacksCome && packs.length === 0 && (
              <p className="px-3 py-4 text-center text-small text-balance text-muted-foreground">
                {t(
                  "Свои эмодзи — из ваших картинок: создайте набор и добавьте их. Обычные эмодзи — на клавиатуре телефона.",
                )}
              </p>
            )}
            {shownRecent.length > 0 && (
              <section data-section={RECENT_SECTION}>
                <GroupTitle>{t("Недавние")}</GroupTitle>
                <EmojiGrid codes={shownRecent} columns={columns} />
              </section>
            )}
            {standard && !groups && (
              <p className="py-6 text-center text-row text-muted-foreground">{t("Загрузка…")}</p>
            )}
            {(columns > 0 ? shownGroups : []).map((group) => (
              <GroupSection key={group.group} group={group} columns={columns} />
            ))}
          </div>
        )}
      </div>
    </div>
  );
}
