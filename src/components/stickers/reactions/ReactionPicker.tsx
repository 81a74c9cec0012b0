/*
 * Offers reactions as grids of buttons under a row of tabs: everything, the standard ones, or a
 * single pack. Packs come from a shared store, so known ones show at once while a request
 * refreshes them. Whatever is pressed becomes a ReactionPick, which `choose` reports together with
 * its key; the picker itself stores no choice and marks the one given as `selectedKey`.
 */
import { type ReactNode, useEffect, useState } from "react";
import { AnimatedEmoji } from "@/components/content/emoji";
import { Chip, classes, IconButton, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { askUntilAnswered } from "@/server/api";
import type { ReactionPick } from "@/server/api/records";
import { customEmojiReactionKey } from "@/stores/reactions";
import { EXTRA_REACTIONS, REACTIONS } from "@/stores/settings";
import {
  areEmojiPacksComing,
  type EmojiPack,
  type EmojiPackItem,
  emojiPacks,
  loadEmojiPacks,
} from "@/stores/stickers";
import { ReactionGlyph } from "./ReactionGlyph";

interface ReactionPickerProps {
  onPick: (key: string, pick: ReactionPick) => void;
  selectedKey?: string;
  /** Whether it is on screen: the packs are loaded only then. */
  active?: boolean;
}

const GLYPH_PX = 30;
/**
 * Standard emoji start one after another: the first at 0 ms, the second at 45, the third at 90.
 */
const NEXT_PLAYS_AFTER_MS = 45;

/**
 * Asks for the packs whenever the picker becomes active. What `askUntilAnswered` returns serves as
 * the effect's cleanup, so it runs when the picker turns inactive or unmounts.
 */
function useOfferedPacks(isActive: boolean): EmojiPack[] {
  const packs = useStore(emojiPacks);
  useEffect(() => (isActive ? askUntilAnswered(loadEmojiPacks) : undefined), [isActive]);
  // A pack without items would give a tab that leads to an empty grid.
  return packs.filter(({ items }) => items.length > 0);
}

/**
 * Turns a pack's item into the form in which reactions are reported: id 7 gets the key "ce:7".
 * `repaint` is present only when true, so a plain item yields `custom` with nothing but its url.
 */
const pickOf = ({ id, emoji, file_url, repaint }: EmojiPackItem): ReactionPick => ({
  key: customEmojiReactionKey(id),
  emoji: emoji || "🙂",
  custom: { url: file_url, ...(repaint && { repaint: true }) },
});

/** All reactions: the standard ones, and those of the user's own packs. */
export function ReactionPicker({ onPick, selectedKey, active = true }: ReactionPickerProps) {
  const t = useT();
  const packs = useOfferedPacks(active);
  /** Keeps room for tabs that are still loading: else the reactions would move under the finger. */
  const [keepsRoom] = useState(areEmojiPacksComing);
  // Holds "all", "standard" or a pack's id.
  const [tab, setTab] = useState("all");
  const open = packs.find(({ id }) => id === tab);
  // Also true when the chosen pack has gone from the store: its id is then found nowhere, and the
  // picker falls back to showing everything instead of an empty page.
  const isAll = !open && tab !== "standard";
  const choose = (pick: ReactionPick) => onPick(pick.key, pick);

  // Used in two places: alone when a pack's tab is open, and under each pack's heading when
  // everything is shown.
  const packGrid = (pack: EmojiPack) => (
    <Grid>
      {pack.items.map((item) => {
        const pick = pickOf(item);
        return (
          <Choice
            key={pick.key}
            label={pick.emoji}
            chosen={pick.key === selectedKey}
            onClick={() => choose(pick)}
          >
            <ReactionGlyph pick={pick} size={GLYPH_PX} />
          </Choice>
        );
      })}
    </Grid>
  );
  return (
    <div className="grid gap-3">
      {(packs.length > 0 || keepsRoom) && (
        <div
          className={classes(
            "-mx-4 flex gap-2 overflow-x-auto px-4 py-1 [scrollbar-width:none]",
            packs.length === 0 && "invisible",
          )}
        >
          <Chip chosen={isAll} onClick={() => setTab("all")}>
            {t("Все")}
          </Chip>
          <Chip chosen={tab === "standard"} onClick={() => setTab("standard")}>
            {t("Обычные")}
          </Chip>
          {packs.map(({ id, name }) => (
            <Chip key={id} chosen={id === tab} onClick={() => setTab(id)}>
              {name}
            </Chip>
          ))}
        </div>
      )}
      {open ? packGrid(open) : <StandardGrid selectedKey={selectedKey} onPick={choose} />}
      {isAll &&
        packs.map((pack) => (
          <section key={pack.id} className="grid gap-2">
            <h3 className="text-small font-medium text-muted-foreground">{pack.name}</h3>
            {packGrid(pack)}
          </section>
        ))}
    </div>
  );
}

function StandardGrid({
  selectedKey,
  onPick,
}: {
  selectedKey?: string;
  onPick: (pick: ReactionPick) => void;
}) {
  const t = useT();
  // Starts unfolded if the chosen reaction is among the extra ones, since its mark would otherwise
  // be hidden. This is worked out once, at mounting; a later change of `selectedKey` doesn't
  // unfold the grid.
  const [isWhole, setWhole] = useState(() => EXTRA_REACTIONS.some(({ emoji }) => emoji === selectedKey));
  // The extra ones go after the usual ones, so unfolding doesn't move what is already there.
  const options = isWhole ? [...REACTIONS, ...EXTRA_REACTIONS] : REACTIONS;
  return (
    <Grid>
      {options.map(({ emoji, label }, index) => (
        <Choice
          key={emoji}
          label={t(label)}
          chosen={emoji === selectedKey}
          onClick={() => onPick({ key: emoji, emoji })}
        >
          <AnimatedEmoji emoji={emoji} size={GLYPH_PX} autoPlay delay={index * NEXT_PLAYS_AFTER_MS} />
        </Choice>
      ))}
      {!isWhole && (
        <IconButton
          label={t("Ещё реакции")}
          onClick={() => setWhole(true)}
          className="m-auto size-[40px] bg-surface-4 text-muted-foreground"
        >
          <MaskIcon name="stkAdd" size={20} />
        </IconButton>
      )}
    </Grid>
  );
}

/**
 * As many columns of at least 48 px as fit, with 4 px between them. At 310 px that is six: 6 × 48
 * + 5 × 4 = 308.
 */
const Grid = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-[repeat(auto-fill,minmax(48px,1fr))] gap-1">{children}</div>
);

/**
 * The label is the button's accessible name, as its content is only a picture. For pack items it
 * is the emoji, so two items with the same emoji share a name.
 */
function Choice(props: { label: string; chosen: boolean; onClick: () => void; children: ReactNode }) {
  const { label, chosen, onClick, children } = props;
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      aria-pressed={chosen}
      onClick={onClick}
      className={classes(
        "press grid h-[48px] place-items-center rounded-input hover:bg-surface-4/70",
        chosen && "bg-primary/15 ring-2 ring-primary ring-inset",
      )}
    >
      {children}
    </button>
  );
}
