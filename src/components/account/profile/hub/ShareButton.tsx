/*
 * Shows a button that opens a chat picker filled with the profile's share text; the picker's way
 * outside runs shareProfileLink and passes its result to tellShared. A press without a username
 * does nothing, and the sheet is mounted only while it is open and a username exists.
 */
import { Share } from "lucide-react";
import { useState } from "react";
import { Button, MaskIcon } from "@/components/kit";
import { ChatPickerSheet } from "@/components/sharing/chat-picker";
import { useT } from "@/platform/i18n";
import { profileShareText, shareProfileLink, tellShared } from "@/platform/links";
import { useSoftStyle } from "@/stores/theme";

/** Sends the link to the own profile into a chat, or out of the client. */
export function ShareButton({ username }: { username: string | undefined }) {
  const t = useT();
  const isSoft = useSoftStyle();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button variant="secondary" onClick={() => username && setOpen(true)}>
        {isSoft ? <MaskIcon name="share" size={[15, 17]} /> : <Share size={18} />}
        {t("Поделиться профилем")}
      </Button>
      {isOpen && username && (
        <ChatPickerSheet
          open
          title={t("Отправить профиль")}
          text={profileShareText(username)}
          onClose={() => setOpen(false)}
          onShareOutside={() => void shareProfileLink(username).then(tellShared)}
        />
      )}
    </>
  );
}
