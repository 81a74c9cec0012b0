/*
 * Edits a channel's name, description and two post options as a local draft. Typing changes only
 * the draft; submitting sends it whole through saveForm, which patches the channel record when the
 * server accepts.
 */
import { type FormEvent, useState } from "react";
import { Button, CheckBox, Input, Label, TextArea, useBusy } from "@/components/kit";
import { translate } from "@/platform/i18n";
import type { ChannelRecord } from "@/server/api/records";
import type { Feed } from "@/stores/feeds";
import { type ChannelForm, saveForm } from "./changes";

/** What only the owner changes. */
export function OwnerForm({ feed, channel }: { feed: Feed; channel: ChannelRecord }) {
  // Read from the record once, on mount: later changes to the channel don't overwrite what is
  // being typed. The defaults differ: a missing sign_posts counts as off, a missing
  // comments_enabled as on.
  const [form, setForm] = useState<ChannelForm>({
    name: channel.name,
    description: channel.description ?? "",
    sign_posts: channel.sign_posts === true,
    comments_enabled: channel.comments_enabled !== false,
  });
  const [isSaving, run] = useBusy();
  // Merges into the draft, so one field's change keeps the other three.
  const change = (fields: Partial<ChannelForm>) => setForm({ ...form, ...fields });
  const save = (event: FormEvent) => {
    // Keeps the browser from submitting the form itself and reloading the page.
    event.preventDefault();
    void run(() => saveForm(feed, form));
  };
  return (
    <form onSubmit={save} className="grid gap-3">
      <div className="grid gap-1.5">
        <Label htmlFor="channel-name">{translate("Название")}</Label>
        <Input
          id="channel-name"
          value={form.name}
          onChange={({ target }) => change({ name: target.value })}
        />
      </div>
      <div className="grid gap-1.5">
        <Label htmlFor="channel-description">{translate("Описание")}</Label>
        <TextArea
          id="channel-description"
          rows={3}
          value={form.description}
          onChange={({ target }) => change({ description: target.value })}
        />
      </div>
      <div>
        <CheckBox checked={form.sign_posts} onCheckedChange={(sign_posts) => change({ sign_posts })}>
          {translate("Показывать автора постов")}
        </CheckBox>
        <CheckBox
          checked={form.comments_enabled}
          onCheckedChange={(comments_enabled) => change({ comments_enabled })}
        >
          {translate("Комментарии к постам")}
        </CheckBox>
      </div>
      <Button type="submit" busy={isSaving}>
        {translate("Сохранить")}
      </Button>
    </form>
  );
}
