/*
 * Searches for a person by name and adds the chosen one to the current chat, which turns a
 * conversation of two into a group. Typed text goes to the search hook, its results become rows,
 * and pressing a row asks for confirmation before the server is called. The sheet closes itself
 * only after success; a failure leaves it open with the same search, so another attempt is
 * possible.
 */
import { UserPlus } from "lucide-react";
import { useState } from "react";
import type { OverlayProps } from "@/components/conversation/state";
import { askConfirm, SearchField, SettingsCard, Sheet, useOwnClose } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { PersonRow } from "./PersonRow";
import { useFoundPeople } from "./people-search";

/** Makes a group of two people and somebody else. */
export default function AddPeople({ state: { chatId }, onClose }: OverlayProps<"add-people">) {
  const t = useT();
  const [text, setText] = useState("");
  // The hook returns a text of its own, kept apart from what is typed. The line that nobody was
  // found needs it to be non-empty along with an empty list, so a freshly opened sheet shows
  // neither rows nor that line.
  const { people, text: answered } = useFoundPeople(text);
  const [isBusy, setBusy] = useState(false);
  const close = useOwnClose(onClose);

  const add = async ({ id, username }: ProfileRecord) => {
    const question = t("Сделать переписку группой? В неё войдёт {name}.", { name: username });
    if (!(await askConfirm(question, { ok: t("Добавить"), danger: false }))) return;
    // Set only after the question is confirmed, so backing out leaves no state to reset. While it
    // is true, every row is disabled.
    setBusy(true);
    try {
      await api.addChatParticipants(chatId, [id]);
      toast.success(t("{name} в чате", { name: username }));
      close();
    } catch {
      toast.error(t("Не удалось добавить"));
    } finally {
      setBusy(false);
    }
  };
  return (
    <Sheet title={t("Добавить в чат")} icon={UserPlus} onClose={onClose} className="bg-background wide:mt-24">
      <SearchField
        autoFocus
        value={text}
        onValueChange={setText}
        placeholder={t("Имя пользователя")}
        aria-label={t("Имя пользователя")}
        autoCapitalize="none"
        spellCheck={false}
      />
      {people.length > 0 && (
        <SettingsCard>
          <ul>
            {people.map((person) => (
              <PersonRow key={person.id} person={person} disabled={isBusy} onPress={() => void add(person)}>
                <UserPlus size={20} aria-hidden className="mr-3 text-muted-foreground" />
              </PersonRow>
            ))}
          </ul>
        </SettingsCard>
      )}
      {answered && people.length === 0 && (
        <p role="status" className="py-6 text-center text-muted-foreground">
          {t("Никого не нашли")}
        </p>
      )}
    </Sheet>
  );
}
