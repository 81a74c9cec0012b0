/*
 * Lists the mini apps that answer to the typed text, each with a button that opens it and one that
 * shares it. The text goes from the field into `useMiniApps`, and what comes back is nothing yet,
 * a failure or an array. Rows are drawn only for an array that isn't empty; in all other cases
 * `note` finds the words for the same card.
 */
import { Share2 } from "lucide-react";
import { useState } from "react";
import { Avatar, IconButton, SearchField, SettingsCard, SettingsPage } from "@/components/kit";
import { openMiniApp, shareMiniApp } from "@/components/mini-apps/opening";
import { plural, useT } from "@/platform/i18n";
import type { MiniAppListing } from "@/server/api/records";
import { useMiniApps } from "./listing";

/** All bots that have a mini app. */
export default function MiniApps() {
  const t = useT();
  const [text, setText] = useState("");
  const listing = useMiniApps(text);
  const apps = listing?.apps;
  // The order matters: a failure is told before the text is looked at, or a failed search would
  // pass for one without results. It asks for the text of the listing, not of the field, so the
  // words fit the answer at hand.
  const note = () => {
    if (!listing) return t("Загрузка…");
    if (apps === "failed") return t("Не удалось загрузить мини-приложения");
    if (listing.text) return t("Ничего не найдено");
    return t(
      "Пока ни у одного бота нет мини-приложения. Своё можно подключить в студии: бот → «Мини-приложение».",
    );
  };
  return (
    <SettingsPage title={t("Мини-приложения")} className="gap-3">
      <SearchField
        value={text}
        onValueChange={setText}
        placeholder={t("Найти приложение")}
        aria-label={t("Найти приложение")}
      />
      <SettingsCard>
        {Array.isArray(apps) && apps.length > 0 ? (
          apps.map((app) => <AppRow key={app.bot.id} app={app} />)
        ) : (
          <p role="status" className="px-4 py-6 text-center text-row text-balance text-muted-foreground">
            {note()}
          </p>
        )}
      </SettingsCard>
      <p className="px-4 text-small text-muted-foreground">
        {t(
          "Мини-приложения делают боты: это их страницы, открытые внутри OVK. Перед первым запуском приложение спросит разрешение узнать ваш ник и аватар.",
        )}
      </p>
    </SettingsPage>
  );
}

function AppRow({ app: { bot, title, description, users } }: { app: MiniAppListing }) {
  const t = useT();
  // Zero users leave the line with the name alone; 5 add " · 5 пользователей".
  const count = users
    ? ` · ${plural(users, "{n} пользователь", "{n} пользователя", "{n} пользователей")}`
    : "";
  // Two buttons side by side, since one can't lie inside the other; so sharing doesn't open the
  // app as well.
  return (
    <div className="flex items-center gap-1 pr-2">
      <button
        type="button"
        onClick={() => void openMiniApp({ botId: bot.id, botName: bot.username })}
        className="focus-inside flex min-w-0 flex-1 flex-wrap items-center gap-3 px-4 py-3 text-left hover:bg-ink/4"
      >
        <Avatar id={bot.id} avatarUrl={bot.avatar_url} className="size-12 rounded-avatar" />
        <span className="min-w-0 flex-[1_1_6.5rem]">
          <span className="block truncate text-row font-semibold">{title}</span>
          <span className="block truncate text-small text-muted-foreground">
            @{bot.username}
            {count}
          </span>
          {description && <span className="mt-0.5 line-clamp-2 text-small">{description}</span>}
        </span>
      </button>
      <IconButton label={t("Поделиться")} onClick={() => void shareMiniApp(title, bot.username)}>
        <Share2 size={18} />
      </IconButton>
    </div>
  );
}
