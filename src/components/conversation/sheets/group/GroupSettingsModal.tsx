/*
 * Puts together the settings of a group: picture and name, sound and pets, then the members with a
 * search for new ones. The chat comes from the store and the full member list from a hook whose
 * object is shared by the search and the list below it. The user's rights are worked out here once
 * and passed down, so the parts needn't look them up. Until the members are loaded, the
 * participants in the chat record stand in for them.
 */
import { UserPlus } from "lucide-react";
import { useState } from "react";
import type { OverlayProps } from "@/components/conversation/state";
import { Button, SettingsCard, SettingsLabel, Sheet } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { groupRightsOf } from "@/stores/chats";
import { useChat, useOwnId } from "@/stores/conversation";
import { AddMembers } from "./AddMembers";
import { GroupName } from "./GroupName";
import { GroupPicture } from "./GroupPicture";
import { GroupSound } from "./GroupSound";
import { MemberList } from "./MemberList";
import { useMembers } from "./members";
import { PetLimitRow } from "./PetLimitRow";
import { PetsHere } from "./PetsHere";

/** What a group is called, looks and sounds like, and who is in it; each as far as one may change it. */
export default function GroupSettingsModal({ state, onClose }: OverlayProps<"group-settings">) {
  const t = useT();
  const { chatId } = state;
  const chat = useChat(chatId);
  const ownId = useOwnId();
  const members = useMembers(chatId);
  // Falls back from the loaded members to the chat record's participants and then to an empty
  // list, so the count and the list below can be drawn at any time.
  const people = members.all ?? chat?.participants ?? [];
  const [isAdding, setAdding] = useState(false);
  // Has to stay below the hooks, which React needs in the same order on every render, also while
  // the chat is missing.
  if (!chat) return null;
  const rights = groupRightsOf(chat, ownId);
  // The owner's id becomes a string, or null if the chat names no creator.
  const viewer = { id: ownId, rights, ownerId: chat.creator ? String(chat.creator) : null };
  // This one right decides over picture, name, sound and both pet rows. Adding people depends on
  // "add" instead, so a user may have either without the other.
  const mayChange = rights.includes("info");
  return (
    <Sheet title={t("Настройки группы")} onClose={onClose} className="bg-background wide:max-w-110">
      <div className="flex items-center gap-4">
        <GroupPicture chat={chat} mayChange={mayChange} />
        <GroupName chat={chat} mayChange={mayChange} />
      </div>
      <SettingsCard>
        <GroupSound chat={chat} mayChange={mayChange} />
        <PetLimitRow chat={chat} mayChange={mayChange} />
        <PetsHere chatId={chatId} people={people} mayChange={mayChange} />
      </SettingsCard>
      <section aria-label={t("Участники")}>
        <SettingsLabel>
          <span className="min-w-max flex-1">
            {t("Участники")} · {people.length}
          </span>
          {rights.includes("add") && (
            <Button
              size="small"
              variant="ghost"
              aria-expanded={isAdding}
              onClick={() => setAdding(!isAdding)}
              className="-mr-3.5"
            >
              <UserPlus size={16} aria-hidden />
              {t("Добавить")}
            </Button>
          )}
        </SettingsLabel>
        {isAdding && <AddMembers chatId={chatId} members={members} />}
        <MemberList
          chatId={chatId}
          people={people}
          // the chat list's record doesn't say who is an administrator: no rights until the members are loaded
          viewer={members.all ? viewer : { ...viewer, rights: [] }}
          members={members}
          onOpen={(userId) => state.open({ kind: "profile", userId })}
        />
      </section>
    </Sheet>
  );
}
