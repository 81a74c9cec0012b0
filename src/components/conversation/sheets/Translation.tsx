/*
 * Lets the user switch automatic translation on or off for outgoing and incoming messages of one
 * chat. The settings exist twice: the state is what the switches show, and a ref holds the
 * server's last answer. A change appears at once and is sent afterwards, and the ref replaces the
 * state when no change is outstanding. The wording depends on whether the chat is a group, and a
 * note explains when translation is unavailable or has nothing to do.
 */
import { Languages } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { OverlayProps } from "@/components/conversation/state";
import { SettingsCard, Sheet } from "@/components/kit";
import { isLanguage, LANGUAGE_NAMES, useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { inTurn } from "@/platform/turns";
import { api } from "@/server/api";
import type { ChatTranslation } from "@/server/api/records";
import { isGroup } from "@/stores/chats";
import { useChat } from "@/stores/conversation";
import { CheckRow } from "./CheckRow";

type Choice = "translate_out" | "translate_in";

/**
 * A missing code counts as "ru", and a code without a known name is shown as it stands.
 */
const nameOf = (code = "ru"): string => (isLanguage(code) ? LANGUAGE_NAMES[code] : code);

/** Why there is nothing to choose, if so. */
function noteOn({ available, my_language, ...others }: ChatTranslation, isInGroup: boolean): string | null {
  const { peer_language, peer_languages = [] } = others;
  // Only an explicit false counts; a record without this field goes on to the language checks.
  if (available === false) return "Перевод пока не настроен";
  if (isInGroup) {
    // every() is true for an empty list, so the length is checked first; otherwise a group with no
    // known languages would get the note. With "ru" as the user's own, ["ru", "ru"] gives the note
    // and ["ru", "en"] doesn't.
    const isSame = peer_languages.length > 0 && peer_languages.every((code) => code === my_language);
    return isSame ? "У всех участников ваш язык — переводить нечего." : null;
  }
  return peer_language && peer_language === my_language
    ? "У вас с собеседником один язык — переводить нечего."
    : null;
}

/** Whose messages of this chat are translated by themselves. */
export default function Translation({ state: { chatId }, onClose }: OverlayProps<"translation">) {
  const t = useT();
  const chat = useChat(chatId);
  const isInGroup = chat !== undefined && isGroup(chat);
  const [settings, setSettings] = useState<ChatTranslation | null>(null);
  /** What the server has, and how many changes are on their way to it. */
  const kept = useRef<ChatTranslation | null>(null);
  const changes = useRef(0);
  useEffect(() => {
    let isWanted = true;
    api.getChatTranslate(chatId).then(
      (loaded) => {
        // An answer that comes after the sheet has closed or moved to another chat is dropped, so
        // it can't overwrite the settings of the current one.
        if (!isWanted) return;
        kept.current = loaded;
        setSettings(loaded);
      },
      () => {}, // the sheet goes on saying that it loads
    );
    return () => {
      isWanted = false;
    };
  }, [chatId]);

  // Turning on both switches quickly takes the count to 1 and then 2. The first answer brings it
  // to 1 and only updates the ref; the second brings it to 0 and the ref is shown. A failed change
  // leaves the ref alone, so its switch returns to the last state the server confirmed.
  const change = async (choice: Choice, value: boolean) => {
    setSettings((held) => ({ ...held, [choice]: value }));
    changes.current += 1;
    try {
      // The key holds the chat but not the choice, so both switches of a chat share one queue.
      kept.current = await inTurn(`translation ${chatId}`, () =>
        api.setChatTranslate(chatId, { [choice]: value }),
      );
    } catch {
      toast.error(t("Не удалось сохранить"));
    }
    changes.current -= 1;
    // not before the last answer: it would take back what was chosen meanwhile
    if (changes.current === 0) setSettings(kept.current);
  };
  const labels: Record<Choice, string> = isInGroup
    ? {
        translate_out: "Переводить мои сообщения на языки участников",
        translate_in: "Переводить сообщения участников на мой язык",
      }
    : {
        translate_out: "Переводить мои сообщения на язык собеседника",
        translate_in: "Переводить сообщения собеседника на мой язык",
      };
  const note = settings && noteOn(settings, isInGroup);
  const theirs = isInGroup
    ? `${t("в группе")}: ${(settings?.peer_languages ?? []).map(nameOf).join(", ")}`
    : `${t("у собеседника")}: ${nameOf(settings?.peer_language)}`;
  return (
    <Sheet title={t("Перевод")} icon={Languages} onClose={onClose} className="bg-background">
      {!settings ? (
        <p role="status" className="py-8 text-center text-muted-foreground">
          {t("Загрузка…")}
        </p>
      ) : (
        <>
          {note && <p className="text-row text-muted-foreground">{t(note)}</p>}
          <SettingsCard>
            {(["translate_out", "translate_in"] as const).map((choice) => (
              <CheckRow
                key={choice}
                label={t(labels[choice])}
                checked={settings[choice] === true}
                onChange={(value) => void change(choice, value)}
              />
            ))}
          </SettingsCard>
          <p className="text-small text-muted-foreground">
            {t("Ваш язык")}: {nameOf(settings.my_language)} · {theirs}
          </p>
        </>
      )}
    </Sheet>
  );
}
