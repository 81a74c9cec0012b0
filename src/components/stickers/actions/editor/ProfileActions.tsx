/*
 * Lists all actions for editing and saves what is written in the sheet. The list is loaded on
 * mounting; opening a row or adding an action puts a copy into `editing`, and the sheet works on
 * that draft until it is saved or closed. A save sends the draft, puts the answer into the list
 * and merges it into the sheet if the same one is still open. The shared list used by the pickers
 * is then loaded again.
 */
import { Plus } from "lucide-react";
import { useEffect, useState } from "react";
import { AnimatedEmoji } from "@/components/content/emoji";
import { classes, SearchField, SettingsPage, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Action } from "@/server/api/records";
import { emojiOf } from "../fx";
import { loadActions } from "../list";
import { EditSheet } from "./EditSheet";
import { emptyAction, findActions, sortActions, takeSaved } from "./editing";

/**
 * The open sheet and its draft; null in the state means that no sheet is open.
 */
interface ActionEditing {
  /** A new number for each opening of the sheet. */
  sheet: number;
  action: Action;
}

/** Where administrators write what people can do to each other. The server decides who may. */
export default function ProfileActions() {
  const t = useT();
  const [actions, setActions] = useState<readonly Action[] | null>(null);
  const [search, setSearch] = useState("");
  const [editing, setEditing] = useState<ActionEditing | null>(null);
  const [isSaving, run] = useBusy();
  useEffect(() => {
    // An answer that arrives after the page was left, or after `t` changed and a new request
    // began, is ignored.
    let isHere = true;
    api.getAllActions().then(
      (all) => isHere && setActions(all),
      () => isHere && toast.error(t("Не удалось загрузить действия")),
    );
    return () => {
      isHere = false;
    };
  }, [t]);

  // The number becomes the sheet's key, so opening an action mounts a new sheet with its own
  // choice of case. It also lets a late save see that another sheet is open.
  const open = (action: Action) =>
    setEditing((last) => ({ sheet: (last?.sheet ?? 0) + Date.now(), action: { ...action } }));

  const submitAction = () => {
    if (!editing) return;
    // Kept as they were when the save began: `sent` is later compared with the fields on screen to
    // find what was typed in between.
    const { sheet, action: sent } = editing;
    const [name, verb] = [sent.name.trim(), sent.verb.trim()];
    // Spaces alone count as empty. The sheet stays open with its draft, and no request is made.
    if (!name || !verb) {
      toast.error(t("Нужны кнопка и глагол"));
      return;
    }
    void run(async () => {
      // without `order`: saving must not move the action within the list
      const { id, order: _, ...fields } = sent;
      // The answer is laid over what was sent, so a field the server leaves out, such as `order`,
      // keeps its known value.
      const saved = { ...sent, ...(await api.saveAction(id, { ...fields, name, verb })) };
      // Removing the same id first lets one line serve both cases: a changed action replaces its
      // old row, a new one is simply added. Sorting then puts it in its place.
      setActions((all) => sortActions([...(all ?? []).filter((known) => known.id !== saved.id), saved]));
      // the server translates before it answers: meanwhile fields may have changed, or the sheet shows another action
      setEditing((now) =>
        now?.sheet === sheet ? { sheet, action: takeSaved(now.action, sent, saved) } : now,
      );
      loadActions(true).catch(() => {}); // the pickers keep what they have
      toast.success(t("Сохранено"));
    }, "Не удалось сохранить");
  };

  // Null means that the list hasn't arrived, while an empty list shows no rows. The sheet's
  // `onChange` leaves a closed sheet closed, because it only changes an `editing` that is still
  // there.
  return (
    <SettingsPage title={t("Действия")} className="gap-3">
      <SearchField
        value={search}
        onValueChange={setSearch}
        placeholder={t("Поиск действия")}
        aria-label={t("Поиск действия")}
      />
      <button
        type="button"
        onClick={() => open(emptyAction)}
        className="press flex min-h-12 items-center justify-center gap-2 rounded-card border-[1.5px] border-dashed border-ink/25 text-row font-medium text-primary hover:bg-ink/4"
      >
        <Plus size={20} />
        {t("Добавить действие")}
      </button>
      {actions ? (
        findActions(actions, search).map((action) => (
          <ActionRow key={action.id} action={action} onOpen={() => open(action)} />
        ))
      ) : (
        <p className="py-10 text-center text-row text-muted-foreground">{t("Загружаю…")}</p>
      )}
      {editing && (
        <EditSheet
          key={editing.sheet}
          action={editing.action}
          onChange={(action) => setEditing((now) => now && { ...now, action })}
          isSaving={isSaving}
          onSave={submitAction}
          onClose={() => setEditing(null)}
        />
      )}
    </SettingsPage>
  );
}

function ActionRow({ action, onOpen }: { action: Action; onOpen: () => void }) {
  const t = useT();
  // Only an explicit false in `is_active` dims the row and marks it hidden. The second line tries
  // the verb out with sample names and omits the addressee for `solo`.
  const { emoji, name, verb, solo, adult, premium, is_active } = action;
  return (
    <button
      type="button"
      onClick={onOpen}
      className={classes(
        "plate press flex items-center gap-3 px-4 py-2.5 text-left hover:bg-surface-3",
        is_active === false && "opacity-50",
      )}
    >
      <AnimatedEmoji emoji={emojiOf(emoji)[0]!} size={32} />
      <span className="min-w-0 flex-1">
        <span className="block truncate text-row font-semibold">{name}</span>
        <span className="block truncate text-small text-muted-foreground">
          {t("Марк")} {verb} {!solo && t("Лео")}
        </span>
      </span>
      {adult && <Mark className="bg-destructive/15 text-destructive">18+</Mark>}
      {premium && <Mark className="bg-accent text-accent-foreground">{t("премиум")}</Mark>}
      {is_active === false && <Mark className="bg-surface-4">{t("скрыто")}</Mark>}
    </button>
  );
}

const Mark = ({ className, children }: { className: string; children: string }) => (
  <span className={classes("shrink-0 rounded-pill px-2 py-0.5 text-tiny font-semibold", className)}>
    {children}
  </span>
);
