/*
 * Draws a small menu for one message, opened at a point on the screen, with a reply and, if text
 * is found, a copy action. The overlay's key names the message, and its position places the menu.
 * Choosing an item or dismissing the menu reports through `onClose`, after which the parent has to
 * take it away.
 */
import { Copy, Reply } from "lucide-react";
import { DropdownMenu } from "radix-ui";
import type { OverlayProps } from "@/components/conversation/window";
import { MenuItem } from "@/components/kit";
import { copyText } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ActionOverlay } from "./overlays";
import { createRowActions } from "./row-actions";

/** What one can do with a message, at the pointer. */
export function MessageMenu({ state, overlay, onClose }: OverlayProps<ActionOverlay>) {
  const t = useT();
  const { key, at = { x: innerWidth / 2, y: innerHeight / 2 } } = overlay;
  const row = state.conversation.list.get()?.byKey[key];
  // Fields under `opened` win over the row's own. Spreading undefined adds nothing, so a missing
  // row gives no text instead of an error.
  const text = { ...row, ...row?.opened?.fields }.content;
  const copy = () =>
    copyText(text ?? "").then(
      () => toast.success(t("Скопировано")),
      () => toast.error(t("Не удалось скопировать")),
    );
  // `open` is fixed, so the menu can't close itself. The empty span serves as its trigger because
  // the content is placed relative to that.
  return (
    <DropdownMenu.Root open onOpenChange={(isOpen) => !isOpen && onClose()}>
      <DropdownMenu.Trigger asChild>
        <span className="fixed size-0" style={{ left: at.x, top: at.y }} />
      </DropdownMenu.Trigger>
      <DropdownMenu.Portal>
        <DropdownMenu.Content
          align="start"
          collisionPadding={8}
          // the focus goes where the chosen item puts it
          onCloseAutoFocus={(event) => event.preventDefault()}
          className="popover-panel plate-raised focus-inside z-popover min-w-52 p-1.5"
        >
          <MenuItem icon={<Reply size={20} />} onSelect={() => createRowActions(state).reply(key)}>
            {t("Ответить")}
          </MenuItem>
          {text && (
            <MenuItem icon={<Copy size={20} />} onSelect={() => void copy()}>
              {t("Скопировать")}
            </MenuItem>
          )}
        </DropdownMenu.Content>
      </DropdownMenu.Portal>
    </DropdownMenu.Root>
  );
}
