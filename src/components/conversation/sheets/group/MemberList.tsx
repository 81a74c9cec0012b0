/*
 * Renders the people of a group, with buttons to change an administrator's rights or remove a
 * member. Which buttons a row gets is decided by mayAppoint and mayRemove from the viewer's rights
 * and place in the group. A removal is confirmed, sent to the server and only then dropped through
 * members, while an appointment opens GroupAdminRightsSheet, which hands the saved member to
 * members.put.
 */
import { ShieldCheck, ShieldPlus, UserMinus } from "lucide-react";
import { useState } from "react";
import { askConfirm, IconButton, SettingsCard } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { ChatParticipant } from "@/server/api/records";
import { PersonRow } from "../PersonRow";
import { GroupAdminRightsSheet } from "./GroupAdminRightsSheet";
import { type Members, mayAppoint, mayRemove, sortMembers, type Viewer } from "./members";

interface MemberListProps {
  chatId: string;
  people: readonly ChatParticipant[];
  members: Members;
  viewer: Viewer;
  onOpen: (userId: string) => void;
}

export function MemberList({ chatId, people, members, viewer, onOpen }: MemberListProps) {
  const t = useT();
  const [removingId, setRemovingId] = useState<string | null>(null);
  const [appointedId, setAppointedId] = useState<string | null>(null);
  // Only the id is kept in state and the person is looked up on each render, so the open sheet
  // gets the current record, and it goes away if that person leaves the list.
  const appointed = people.find(({ id }) => id === appointedId);

  const remove = async ({ id, username: name }: ChatParticipant) => {
    const question =
      "Удалить {name} из группы? Группа у этого человека пропадёт, вернуть его можно через «Добавить».";
    // Nothing has changed yet at this point, so a refusal needs no cleanup.
    if (!(await askConfirm(t(question, { name })))) return;
    // Any id here disables the remove buttons of all rows, so a second removal can't be started
    // from the list until this one has ended.
    setRemovingId(id);
    try {
      await api.removeGroupMember(chatId, id);
      // The local list is changed only after the server has agreed; a failed request skips this
      // line and the person stays.
      members.drop(id);
      toast.success(t("{name} больше не в группе", { name }));
    } catch (error) {
      toastFailure(error, "Не получилось");
    } finally {
      // Runs after failure too, otherwise the remove buttons would stay disabled.
      setRemovingId(null);
    }
  };
  // The first match wins, so a role hides "вы": an administrator who looks at their own row sees
  // "админ", and the owner sees "владелец". Only a viewer without either role is tagged "вы".
  const tagOf = ({ id, group_role }: ChatParticipant) =>
    id === viewer.ownerId ? "владелец" : group_role === "admin" ? "админ" : id === viewer.id ? "вы" : "";
  return (
    <SettingsCard>
      {/* room for the first one's flame, which the card would cut */}
      <ul className="py-2">
        {sortMembers(people, viewer.ownerId).map((member) => (
          <PersonRow
            key={member.id}
            person={member}
            tag={t(tagOf(member))}
            onPress={member.id === viewer.id ? undefined : () => onOpen(member.id)}
          >
            {mayAppoint(member, viewer) && (
              <IconButton
                label={t(member.group_role === "admin" ? "Права админа" : "Назначить админом")}
                onClick={() => setAppointedId(member.id)}
              >
                {member.group_role === "admin" ? <ShieldCheck size={19} /> : <ShieldPlus size={19} />}
              </IconButton>
            )}
            {mayRemove(member, viewer) && (
              <IconButton
                label={t("Удалить {name} из группы", { name: member.username })}
                disabled={removingId !== null}
                onClick={() => void remove(member)}
                className="text-destructive"
              >
                <UserMinus size={19} />
              </IconButton>
            )}
          </PersonRow>
        ))}
      </ul>
      {appointed && (
        <GroupAdminRightsSheet
          key={appointed.id}
          chatId={chatId}
          member={appointed}
          ownRights={viewer.rights}
          onClose={() => setAppointedId(null)}
          onSaved={members.put}
        />
      )}
    </SettingsCard>
  );
}
