/*
 * Lists the chat's participants other than the user in a sheet, and a tap on one closes the sheet
 * and sends the overlay's action aimed at that person.
 */
import { renderInlineEmoji } from "@/components/content/emoji";
import type { OverlayProps } from "@/components/conversation/state";
import { Avatar, Sheet } from "@/components/kit";
import { currentLanguage, useT } from "@/platform/i18n";
import { actionName } from "@/server/api";
import { useChat, useOwnId } from "@/stores/conversation";
import { sendActionMessage } from "../sending";

/** At whom of the group an action is aimed. */
export default function ActionTarget({ state, overlay, onClose }: OverlayProps<"action-target">) {
  const t = useT();
  const { action } = overlay;
  const ownId = useOwnId();
  // Undefined when the chat or its participants aren't there; the sheet then shows its title above
  // an empty list.
  const others = useChat(state.chatId)?.participants?.filter(({ id }) => id !== ownId);
  return (
    <Sheet
      title={
        <>
          {renderInlineEmoji(action.emoji, "")}{" "}
          {t("{name} — кому?", { name: actionName(action, currentLanguage()) })}
        </>
      }
      onClose={onClose}
      className="gap-3"
      style={{ maxHeight: "75dvh" }}
    >
      <ul className="focus-inside -mx-2">
        {others?.map(({ id, username, avatar_url }) => (
          <li key={id}>
            <button
              type="button"
              onClick={() => {
                // The window's state, the action and the id are all held by this closure, so
                // sending needs nothing from the sheet that has just been told to close.
                onClose();
                sendActionMessage(state, action, id);
              }}
              className="press flex w-full items-center gap-3 rounded-[14px] px-2 py-1.5 text-left text-row hover:bg-surface-3"
            >
              <Avatar id={id} avatarUrl={avatar_url} className="size-10" />
              <span className="truncate">{username}</span>
            </button>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
