/*
 * Asks for the name of a new pack and hands it to the parent trimmed; creating the pack and taking
 * the form away are the parent's work.
 */
import { useState } from "react";
import { Button, Input } from "@/components/kit";
import { useT } from "@/platform/i18n";

interface NewPackFormProps {
  isBusy: boolean;
  onCreate: (name: string) => void;
  onCancel: () => void;
}

export function NewPackForm({ isBusy, onCreate, onCancel }: NewPackFormProps) {
  const t = useT();
  const [name, setName] = useState("");
  // A name of blanks alone becomes empty here, which both disables the button and stops the submit
  // below.
  const wanted = name.trim();
  return (
    <form
      className="flex shrink-0 items-center gap-1.5 pb-1.5"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        if (wanted) onCreate(wanted);
      }}
    >
      <Input
        autoFocus
        value={name}
        onChange={({ target }) => setName(target.value)}
        placeholder={t("Название набора")}
        aria-label={t("Название набора")}
        className="min-w-0 flex-1 px-3"
      />
      <Button type="submit" size="small" disabled={isBusy || !wanted}>
        {t("Создать")}
      </Button>
      <Button size="small" variant="ghost" onClick={onCancel}>
        {t("Отмена")}
      </Button>
    </form>
  );
}
