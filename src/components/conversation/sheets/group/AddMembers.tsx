/*
 * Offers a search for people who aren't in the group yet and adds the one whose row is pressed.
 * Results are compared with the member list passed in, and a successful addition is put into that
 * same list, so the parent needn't load it again.
 */
import { useState } from "react";
import { SearchField, SettingsCard, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { PersonRow } from "../PersonRow";
import { useFoundPeople } from "../people-search";
import type { Members } from "./members";

export function AddMembers({ chatId, members }: { chatId: string; members: Members }) {
  const t = useT();
  const [text, setText] = useState("");
  const [isBusy, run] = useBusy();
  // Until the members are loaded this set is empty and nobody is filtered out, so people already
  // in the group can appear among the results.
  const inside = new Set(members.all?.map(({ id }) => id));
  const strangers = useFoundPeople(text).people.filter(({ id }) => !inside.has(id));

  const add = (person: ProfileRecord) =>
    run(async () => {
      await api.addChatParticipants(chatId, [person.id]);
      // Comes after the awaited request: if that fails, the list stays as it was.
      members.put(person);
      toast.success(t("{name} добавлен", { name: person.username }));
    }, "Не удалось добавить");
  return (
    <div className="mb-3 grid gap-2">
      <SearchField
        autoFocus
        value={text}
        onValueChange={setText}
        placeholder={t("Поиск по нику…")}
        aria-label={t("Поиск по нику…")}
        autoCapitalize="none"
        spellCheck={false}
      />
      {strangers.length > 0 && (
        <SettingsCard>
          <ul>
            {strangers.map((person) => (
              <PersonRow key={person.id} person={person} disabled={isBusy} onPress={() => void add(person)} />
            ))}
          </ul>
        </SettingsCard>
      )}
    </div>
  );
}
