import { Check } from "lucide-react";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { IconButton, Input } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import type { Chat } from "@/server/api/records";
import { configure } from "./changing";

interface GroupNameProps {
  chat: Chat;
  mayChange: boolean;
}

export function GroupName({ chat, mayChange }: GroupNameProps) {
  const t = useT();
  if (mayChange) return <NameField chat={chat} />;
  return <p className="text-title font-semibold [overflow-wrap:anywhere]">{chat.name || t("Группа")}</p>;
}

/** Saved when the field loses the focus, also by closing the settings. */
function NameField({ chat: { id, name = "" } }: { chat: Chat }) {
  const t = useT();
  const [text, setText] = useState(name);
  const [known, setKnown] = useState(name);
  if (name !== known) {
    setKnown(name);
    // renamed by somebody else: leaving an untouched field mustn't take that back
    if (text === known) setText(name);
  }
  const wanted = text.trim();
  const isChanged = wanted !== "" && wanted !== name;
  /** The name being saved: after Enter the field also loses its focus, which would save it again. */
  const sent = useRef<string | null>(null);

  const save = async () => {
    if (wanted === "") setText(name); // a group keeps its name until it gets another
    if (!isChanged || sent.current === wanted) return;
    sent.current = wanted;
    try {
      await configure(id, { name: wanted });
      toast.success(t("Название сохранено"));
    } catch (error) {
      toastFailure(error, "Не удалось сохранить");
    } finally {
      if (sent.current === wanted) sent.current = null;
    }
  };
  const leave = useEffectEvent(() => void save());
  useEffect(() => () => leave(), []);
  return (
    <form
      className="flex min-w-0 flex-1 items-center gap-2"
      onSubmit={(event) => {
        event.preventDefault();
        void save();
      }}
    >
      <Input
        value={text}
        onChange={({ target }) => setText(target.value)}
        onBlur={() => void save()}
        placeholder={t("Название группы")}
        aria-label={t("Название группы")}
        enterKeyHint="done"
      />
      {isChanged && (
        <IconButton
          type="submit"
          label={t("Сохранить название")}
          variant="primary"
          // the field keeps the focus: leaving it would save a second time
          onPointerDown={(event) => event.preventDefault()}
        >
          <Check size={20} />
        </IconButton>
      )}
    </form>
  );
}
