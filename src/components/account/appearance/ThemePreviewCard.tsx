/*
 * Draws a fixed sample of the client: a header, search, filters, a chat row, two messages,
 * settings and a message field with buttons. ThemeBox sets the theme's variables on the element
 * around it, and the colour classes inside take their values from there, so the same markup shows
 * whichever theme is passed. The sample texts follow the client's language, while times and counts
 * are constants. Nothing in it reacts to presses, which is why its buttons and fields are plain
 * spans.
 */
import { Check, Plus, Search } from "lucide-react";
import { useT } from "@/platform/i18n";
import type { Theme } from "@/server/api/records";
import { nameOfTheme } from "./describing";
import { ThemeBox } from "./ThemeBox";

/**
 * An empty disc in a surface colour stands for a picture, so the preview loads no images. The size
 * comes from the caller, as the header and the chat row need different ones.
 */
const Portrait = ({ className }: { className: string }) => (
  <span className={`shrink-0 rounded-avatar bg-surface-4 ${className}`} />
);

/** A little of everything in a theme's colours, for somebody who thinks of wearing it. */
export function ThemePreviewCard({ theme }: { theme: Theme }) {
  // Language comes from the client and not from the theme: only colours and shape change with the
  // `theme` prop, apart from the name in the header.
  const t = useT();
  // Colours in here should come from theme classes such as `bg-primary`; a fixed colour would look
  // the same in every theme. The header trims the name before testing it, so one of spaces alone,
  // like an empty one, gives way to the sample title instead of leaving a gap.
  return (
    <ThemeBox
      theme={theme}
      className="lift-2 grid shrink-0 grid-cols-[minmax(0,1fr)] gap-3 overflow-hidden rounded-[28px] border border-border pt-4 text-row"
    >
      <div className="flex items-center gap-3 px-4">
        <Portrait className="size-11" />
        <span className="min-w-0 flex-1 truncate font-semibold">
          {nameOfTheme(theme).trim() || t("Моя тема")}
        </span>
        <span className="rounded-pill bg-online/18 px-2.5 py-0.5 text-small font-medium">{t("В сети")}</span>
        <span className="grid size-8 place-items-center rounded-pill bg-primary text-primary-foreground">
          <Plus size={18} />
        </span>
      </div>
      <div className="mx-4 flex h-10 items-center gap-2 rounded-control bg-surface-4/70 px-3.5 text-muted-foreground">
        <Search size={16} />
        {t("Поиск чатов")}
      </div>
      <div className="flex flex-wrap gap-2 px-4 text-small font-medium">
        <span className="rounded-control bg-primary px-3 py-1 text-primary-foreground">{t("Все")}</span>
        <span className="flex items-center gap-1.5 rounded-control bg-surface-4 px-3 py-1">
          {t("Непрочитанные")}
          <Count />
        </span>
      </div>
      <div className="flex items-center gap-3 px-4">
        <Portrait className="size-10" />
        <span className="min-w-0 flex-1">
          <span className="block truncate font-semibold">{t("Лиза")}</span>
          <span className="block truncate text-small text-muted-foreground">{t("Видел новую тему?")}</span>
        </span>
        <span className="figures grid justify-items-end gap-1 text-tiny text-subtle-foreground">
          <span className="flex items-center gap-1">
            <Check size={12} />
            09:46
          </span>
          <Count />
        </span>
      </div>
      <div className="flex flex-col gap-1.5 bg-chat-canvas px-4 py-3">
        <span className="max-w-[80%] self-start rounded-bubble rounded-bl-bubble-tail bg-bubble-in px-3 py-1.5 text-bubble-in-foreground">
          {t("Привет! Как тебе тема?")}
        </span>
        <span className="flex max-w-[80%] flex-wrap items-end gap-x-2 self-end rounded-bubble rounded-br-bubble-tail bg-bubble-own px-3 py-1.5 text-bubble-own-foreground">
          {t("Выглядит бодро")}
          <span className="figures flex items-center gap-1 text-tiny opacity-80">
            09:47
            <Check size={12} />
          </span>
        </span>
      </div>
      <div className="plate divided mx-4 grid">
        <span className="flex flex-wrap justify-between gap-x-3 px-4 py-2.5">
          {t("Уведомления")}
          <span className="text-muted-foreground">{t("Обычный звук")}</span>
        </span>
        <span className="px-4 py-2.5 text-destructive">{t("Удалить аккаунт")}</span>
      </div>
      <div className="grid gap-2 px-4 pb-4">
        <span className="flex h-10 items-center rounded-input border border-border bg-surface-3 px-4 text-muted-foreground">
          {t("Сообщение…")}
        </span>
        <span className="flex gap-2 text-center font-semibold [&>*]:flex-1 [&>*]:rounded-control [&>*]:py-2">
          <span className="bg-primary text-primary-foreground">{t("Отправить")}</span>
          <span className="bg-surface-4">{t("Отмена")}</span>
        </span>
      </div>
    </ThemeBox>
  );
}

/**
 * Used by the component above, which is fine for a constant: it is looked up when the card is
 * drawn, after the whole module has run. The minimum width equals the height, so a single digit
 * sits in a circle.
 */
const Count = () => (
  <span className="figures grid h-4.5 min-w-4.5 place-items-center rounded-pill bg-accent px-1 text-tiny font-semibold text-accent-foreground">
    2
  </span>
);
