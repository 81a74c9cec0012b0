/*
 * Dialog that offers to bind a recovery address, wrapped around the same form that the settings
 * page uses. A bound address, "later" and the dialog's own closing end in onClose and record
 * nothing here; the refusal also stores that no further offer is wanted.
 */
import { Mail } from "lucide-react";
import {
  Button,
  Dialog,
  DialogContent,
  DialogDescription,
  DialogHeader,
  DialogTitle,
} from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { ProfileRecord } from "@/server/api/records";
import { disableEmailPrompt } from "@/stores/onboarding";
import { EmailBindForm } from "./EmailBindForm";

interface EmailPromptProps {
  open: boolean;
  profile: ProfileRecord;
  onClose: () => void;
}

export default function EmailPrompt({ open, profile, onClose }: EmailPromptProps) {
  const t = useT();
  const refuse = () => {
    // Needs the profile, as the refusal is stored for that person; the test sees it as
    // email_prompt_off on the own profile.
    disableEmailPrompt(profile);
    onClose();
  };
  // The owner holds the open state, so whatever change the dialog asks for counts as closing.
  // Clearing aria-labelledby lets aria-label name the dialog, since a labelledby reference would
  // win over it.
  return (
    <Dialog open={open} onOpenChange={onClose}>
      <DialogContent
        aria-label={t("Почта для восстановления")}
        aria-labelledby={undefined}
        onOpenAutoFocus={(event) => {
          // the dialog and not its field: it opens by itself, and must not bring up a phone's keyboard
          event.preventDefault();
          // With the default move of focus cancelled, nothing else here would bring it into the
          // dialog.
          (event.currentTarget as HTMLElement).focus();
        }}
      >
        <span className="mx-auto -mb-1 grid size-14 place-items-center rounded-pill bg-accent-soft text-foreground wide:mx-0">
          <Mail size={26} />
        </span>
        <DialogHeader>
          <DialogTitle>{t("Добавьте почту")}</DialogTitle>
          <DialogDescription>
            {t(
              "Если забудете пароль, код для входа придёт на эту почту. Это необязательно — привязать её можно и позже: Профиль → Конфиденциальность → Почта для восстановления.",
            )}
          </DialogDescription>
        </DialogHeader>
        <EmailBindForm onBound={onClose} />
        <div className="flex gap-2">
          <Button variant="secondary" onClick={onClose} className="shrink grow">
            {t("Позже")}
          </Button>
          <Button variant="secondary" onClick={refuse} className="shrink grow">
            {t("Больше не показывать")}
          </Button>
        </div>
      </DialogContent>
    </Dialog>
  );
}
