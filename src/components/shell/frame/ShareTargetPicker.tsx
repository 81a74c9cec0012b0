/*
 * Asks for a target while content shared into the phone app has none. It collects that content at
 * mount and at each inbox event; once the unplacedShare store holds a payload, the sheet opens.
 * Picking a target passes the payload to setPendingShare, empties the store and navigates; closing
 * the sheet empties the store without a target.
 */
import { useEffect } from "react";
import { useLocation } from "react-router";
import { ChatPickerSheet, type TargetKind } from "@/components/sharing/chat-picker";
import { on } from "@/platform/events";
import { isPhoneApp } from "@/platform/host";
import { plural, useT } from "@/platform/i18n";
import { type ChatRouteState, navigate } from "@/platform/links";
import { collectShared, setPendingShare, unplacedShare } from "@/platform/share";
import { useStore } from "@/platform/store";

/** Asks where content goes that another app shared into the client. */
export function ShareTargetPicker() {
  const t = useT();
  const { pathname } = useLocation();
  const payload = useStore(unplacedShare);

  useEffect(() => {
    if (!isPhoneApp()) return;
    // Collecting at mount needs no event, so content that was there before the listener is asked
    // about too.
    void collectShared();
    return on("velk:share-inbox", () => void collectShared());
  }, []);

  const place = (id: string, title: string, kind: TargetKind) => {
    setPendingShare(payload, kind === "wall" ? "wall" : id);
    // Turns payload null, which closes the sheet.
    unplacedShare.set(null);
    if (kind === "wall") return navigate("/wall");
    // For a kind other than a channel the spread of false adds nothing.
    const state: ChatRouteState = { chatId: id, title, ...(kind === "channel" && { kind }) };
    navigate("/chat", { state });
  };

  const count = payload?.files.length ?? 0;
  const titleOf = (files: number) => {
    if (files === 0) return t("Отправить в OVK");
    if (files === 1) return t("Отправить файл");
    return plural(files, "Отправить {n} файл", "Отправить {n} файла", "Отправить {n} файлов");
  };
  return (
    <ChatPickerSheet
      // on the sign-in page there are no chats yet: the shared content waits
      open={payload !== null && pathname !== "/auth"}
      title={titleOf(count)}
      text={payload?.text ?? ""}
      includeChannels
      includeWall
      onPick={place}
      onClose={() => unplacedShare.set(null)}
    />
  );
}
