/*
 * Draws the form for a new channel and, below it, a field for connecting an outside one by link.
 * It holds no state: what is typed goes up through change as a partial form and comes back in
 * form. Both actions are callbacks, given to a button and, through onEnter, to single-line fields.
 */
import { Button, Input, TextArea } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { SHORTEST_CHANNEL_NAME } from "./creating";
import { onEnter } from "./enter";
import type { PanelProps } from "./form";

interface ChannelPanelProps extends PanelProps {
  /** Which of the two actions is under way. */
  busy: "channel" | "link" | null;
  /**
   * The name and handle fields get this too, past the disabled state of the button, so the handler
   * has to check the form itself, as createChannel does.
   */
  onCreate: () => void;
  /**
   * Shared by the link field and the lower button. connectChannel checks for a blank link again.
   */
  onConnect: () => void;
}

/** A new channel, or a public one from outside by its link. */
export function ChannelPanel({ form, change, busy, onCreate, onConnect }: ChannelPanelProps) {
  const t = useT();
  // Either action under way disables both buttons, but the busy mark goes to its own one. The name
  // is measured trimmed: " A " counts as 1 character, fewer than 2, so the button stays disabled.
  // The link just has to be non-blank here.
  return (
    <div className="grid gap-3">
      <Input
        value={form.channelName}
        onChange={(event) => change({ channelName: event.target.value })}
        onKeyDown={onEnter(onCreate)}
        placeholder={t("Название канала")}
        aria-label={t("Название канала")}
      />
      <Input
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        value={form.handle}
        onChange={(event) => change({ handle: event.target.value })}
        onKeyDown={onEnter(onCreate)}
        placeholder={t("@username (необязательно)")}
        aria-label={t("@username (необязательно)")}
      />
      <TextArea
        rows={3}
        value={form.description}
        onChange={(event) => change({ description: event.target.value })}
        placeholder={t("Описание (необязательно)")}
        aria-label={t("Описание (необязательно)")}
        className="min-h-20"
      />
      <label className="flex min-h-8 items-center gap-2.5">
        <input
          type="checkbox"
          checked={form.showsAuthors}
          onChange={(event) => change({ showsAuthors: event.target.checked })}
          className="size-[18px] shrink-0 accent-primary"
        />
        {t("Показывать авторов постов")}
      </label>
      <Button
        busy={busy === "channel"}
        disabled={busy !== null || form.channelName.trim().length < SHORTEST_CHANNEL_NAME}
        onClick={onCreate}
      >
        {t("Создать канал")}
      </Button>

      <p className="my-1 flex items-center gap-3 text-small text-muted-foreground before:h-px before:flex-1 before:bg-divider after:h-px after:flex-1 after:bg-divider">
        {t("или по ссылке")}
      </p>

      <Input
        inputMode="url"
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        value={form.link}
        onChange={(event) => change({ link: event.target.value })}
        onKeyDown={onEnter(onConnect)}
        placeholder={t("Ссылка на публичный канал или @имя")}
        aria-label={t("Ссылка на публичный канал или @имя")}
      />
      <p className="px-1 text-small text-muted-foreground">
        {t(
          "Публичный канал появится у вас как канал OVK и будет обновляться сам. Реакции и комментарии — только от людей из OVK.",
        )}
      </p>
      <Button
        variant="secondary"
        busy={busy === "link"}
        disabled={busy !== null || !form.link.trim()}
        onClick={onConnect}
      >
        {t("Добавить по ссылке")}
      </Button>
    </div>
  );
}
