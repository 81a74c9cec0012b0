/*
 * Turns a press in a window into groups of entries and pops them up there as one menu. The list is
 * built anew for each press from what lies under the pointer; a press that yields no group opens
 * nothing.
 */
import type { HostWindow, MenuEntry, MenuPress } from "../host";
import type { Shell } from "../shell";

function buildEntries({ host, tr }: Shell, window: HostWindow, press: MenuPress): MenuEntry[] {
  const { isEditable, can, selection, link, image } = press;
  const groups: MenuEntry[][] = [];
  if (isEditable) {
    groups.push(
      [
        { role: "undo", label: tr("Отменить"), isEnabled: can.undo },
        { role: "redo", label: tr("Повторить"), isEnabled: can.redo },
      ],
      [
        { role: "cut", label: tr("Вырезать"), isEnabled: can.cut },
        { role: "copy", label: tr("Копировать"), isEnabled: can.copy },
        { role: "paste", label: tr("Вставить"), isEnabled: can.paste },
      ],
      [{ role: "selectAll", label: tr("Выделить всё"), isEnabled: true }],
    );
  } else if (selection) {
    groups.push([{ role: "copy", label: tr("Копировать") }]);
  }
  // Stands outside the choice above, so a link in selected text gives both entries, text first.
  if (link) groups.push([{ label: tr("Копировать ссылку"), act: () => host.writeClipboard(link) }]);
  if (image) {
    const copy = () => window.copyImageAt(press.x, press.y);
    groups.push([{ label: tr("Копировать картинку"), act: copy }]);
  }
  // Separators go only between groups: a link with an image gives copy link, separator, copy
  // picture.
  return groups.flatMap((group, place): MenuEntry[] => (place > 0 ? ["separator", ...group] : group));
}

/** The menu of a right click, where the client shows none of its own. */
export function attachContextMenu(shell: Shell, window: HostWindow): void {
  window.on("menu", (press) => {
    const entries = buildEntries(shell, window, press);
    if (entries.length > 0) window.popUpMenu(entries);
  });
}
