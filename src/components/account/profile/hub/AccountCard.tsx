/*
 * Offers signing out and deleting the account. Signing out is confirmed right here, while deletion
 * only opens a page of its own.
 */
import { LogOut, Trash2 } from "lucide-react";
import { useNavigate } from "react-router";
import { askConfirm, SettingsCard, SettingsRow } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { signOut } from "@/server/session";
import { useSoftStyle } from "@/stores/theme";

/** The ways out. */
export function AccountCard() {
  const t = useT();
  const navigate = useNavigate();
  const isSoft = useSoftStyle();
  const leave = async () => {
    // Only a confirmed question signs out; after a refusal nothing has changed.
    if (await askConfirm(t("Выйти из аккаунта?"), { ok: t("Выйти") })) void signOut();
  };
  return (
    <SettingsCard>
      <SettingsRow
        icon={LogOut}
        label={t("Выйти")}
        danger={!isSoft}
        trailing={null}
        onClick={() => void leave()}
      />
      <SettingsRow
        icon={Trash2}
        label={t("Удалить аккаунт")}
        danger
        onClick={() => navigate("/profile/delete")}
      />
    </SettingsCard>
  );
}
