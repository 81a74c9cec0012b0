/*
 * Shows a searchable grid of actions and hands the pressed one to `onPick`, sending nothing
 * itself. The actions come from the shared `actionList` store, which is asked to load when the
 * picker mounts; as long as it has none, a waiting view stands in for the whole picker. The search
 * text is kept here and filters the list at each render.
 */
import { useEffect, useState } from "react";
import { AnimatedEmoji } from "@/components/content/emoji";
import { classes, SearchField } from "@/components/kit";
import { currentLanguage, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { actionName, askUntilAnswered } from "@/server/api";
import type { Action } from "@/server/api/records";
import { ActionsWaiting } from "./ActionsWaiting";
import { emojiOf } from "./fx";
import { actionList, loadActions } from "./list";

export interface ActionPickerProps {
  onPick: (action: Action) => void;
  /** Denser, for the composer's panel. */
  compact?: boolean;
}

/**
 * As wide as the `w-8` cell around the emoji: 2rem, at the usual root size of 16px.
 */
const EMOJI_PX = 32;

/** All actions that the user can do to somebody; the caller sends the chosen one. */
export default function ActionPicker({ onPick, compact = false }: ActionPickerProps) {
  const t = useT();
  // A list that hasn't come yet and an empty one both become an empty array here, and so both show
  // the waiting view.
  const actions = useStore(actionList, (list) => list?.actions) ?? [];
  const [search, setSearch] = useState("");
  // Runs once per mount, also when the store already has a list. What `askUntilAnswered` returns
  // serves as the effect's cleanup.
  useEffect(() => askUntilAnswered(() => loadActions()), []);

  // Has to stay below the hooks, because React needs the same hooks in the same order at each
  // render, with or without actions.
  if (actions.length === 0) return <ActionsWaiting />;
  const language = currentLanguage();
  const query = search.trim().toLowerCase();
  // An empty search matches everything, as each string includes the empty one. Besides the name
  // shown in the current language, `name` and `verb` are searched too, so an action can be found
  // by a word that its button doesn't show. Both sides are in lower case, and spaces around the
  // search don't count.
  const found = actions.filter((action) =>
    [actionName(action, language), action.name, action.verb].some((text) =>
      text.toLowerCase().includes(query),
    ),
  );
  return (
    <div className={classes("grid content-start", compact ? "gap-2 p-1" : "gap-3")}>
      <SearchField
        value={search}
        onValueChange={setSearch}
        placeholder={t("Поиск действия")}
        aria-label={t("Поиск действия")}
      />
      {found.length === 0 && (
        <p className="py-8 text-center text-row text-muted-foreground">{t("Ничего не найдено")}</p>
      )}
      {/* as many columns as names fit into: the chat beside the list may be narrow */}
      <div
        className={classes(
          "grid gap-1.5",
          compact
            ? "grid-cols-[repeat(auto-fill,minmax(min(100%,max(11rem,30%)),1fr))]"
            : "grid-cols-[repeat(auto-fill,minmax(min(100%,max(11rem,40%)),1fr))]",
        )}
      >
        {found.map((action) => (
          <button
            key={action.id}
            type="button"
            // the message field keeps the focus
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => onPick(action)}
            className={classes(
              "press focus-inside flex items-center gap-3 rounded-input bg-surface-4/45 text-left text-row font-medium hover:bg-surface-4",
              compact ? "min-h-12 px-2.5 py-1.5" : "min-h-14 px-3 py-2",
            )}
          >
            <span className="grid w-8 shrink-0 place-items-center">
              <AnimatedEmoji emoji={emojiOf(action.emoji)[0]!} size={EMOJI_PX} />
            </span>
            <span className="min-w-0">{actionName(action, language)}</span>
          </button>
        ))}
      </div>
    </div>
  );
}
