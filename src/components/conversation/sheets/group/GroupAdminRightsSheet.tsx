/*
 * Appoints a member as administrator, changes the rights of an existing one or takes the role
 * away. The ticked rights live in local state until a button sends them. Both actions go through
 * one function that calls the server, merges the result into the member, hands it to the parent
 * and closes the sheet.
 */
import { ShieldCheck } from "lucide-react";
import { useState } from "react";
import { Button, SettingsCard, Sheet, useBusy, useOwnClose } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ChatParticipant } from "@/server/api/records";
import { GROUP_RIGHTS, type GroupRight } from "@/stores/chats";
import { CheckRow } from "../CheckRow";

interface GroupAdminRightsSheetProps {
  chatId: string;
  member: ChatParticipant;
  /** Only rights that the user has can be given. */
  ownRights: readonly GroupRight[];
  onClose: () => void;
  onSaved: (member: ChatParticipant) => void;
}

export function GroupAdminRightsSheet({
  chatId,
  member,
  ownRights,
  onClose,
  onSaved,
}: GroupAdminRightsSheetProps) {
  const t = useT();
  const { id, username: name } = member;
  const isAdmin = member.group_role === "admin";
  // An administrator starts with the rights they hold, a new one with all of the user's own except
  // "admins". Own rights of "info", "add" and "admins" thus preselect "info" and "add". This is
  // worked out once, when the sheet opens.
  const [chosen, setChosen] = useState<readonly string[]>(() =>
    isAdmin ? (member.group_rights ?? []) : ownRights.filter((right) => right !== "admins"),
  );
  const [isBusy, run] = useBusy();
  const close = useOwnClose(onClose);

  // The action returns just the fields that changed, laid over the old member. If it throws,
  // neither onSaved nor close is reached, so the parent keeps its old record.
  const change = (act: () => Promise<Partial<ChatParticipant>>, done: string) =>
    run(async () => {
      onSaved({ ...member, ...(await act()) });
      toast.success(t(done, { name }));
      close();
    });
  const appoint = async (): Promise<Partial<ChatParticipant>> => {
    // The rights in the server's answer take precedence; the ticked ones stand in if the answer
    // has none.
    const { group_rights = [...chosen] } = await api.setGroupAdmin(chatId, id, [...chosen]);
    return { group_role: "admin", group_rights };
  };
  const dismiss = async (): Promise<Partial<ChatParticipant>> => {
    await api.removeGroupAdmin(chatId, id);
    return { group_role: "member", group_rights: [] };
  };
  // Only the given right is touched. One that the member holds but the user lacks has a disabled
  // row, yet it stays in the list and is sent along when saving.
  const toggle = (right: string, isWanted: boolean) =>
    setChosen(isWanted ? [...chosen, right] : chosen.filter((each) => each !== right));
  return (
    <Sheet
      title={t("Права: {name}", { name })}
      icon={ShieldCheck}
      onClose={onClose}
      className="bg-background"
    >
      <SettingsCard>
        {GROUP_RIGHTS.map(({ key, label, hint }) => (
          <CheckRow
            key={key}
            label={t(label)}
            hint={t(hint)}
            checked={chosen.includes(key)}
            disabled={isBusy || !ownRights.includes(key)}
            onChange={(isWanted) => toggle(key, isWanted)}
          />
        ))}
      </SettingsCard>
      <Button
        disabled={isBusy || chosen.length === 0}
        onClick={() => void change(appoint, "{name} — админ группы")}
      >
        {t(isAdmin ? "Сохранить" : "Назначить админом")}
      </Button>
      {isAdmin && (
        <Button
          variant="secondary"
          disabled={isBusy}
          onClick={() => void change(dismiss, "{name} больше не админ")}
        >
          {t("Снять с админов")}
        </Button>
      )}
    </Sheet>
  );
}
