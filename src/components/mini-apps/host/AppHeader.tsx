/*
 * Draws the bar above an open mini app. Title and bot are there from the start, while sharing and
 * opening in a browser need the session's title and URL, so those entries appear only once a
 * session exists. Closing and folding go straight to the shared opening module, whereas going back
 * and reloading are left to the parent, which holds the frame and its counters.
 */
import { ArrowLeft, ExternalLink, Minus, MoreVertical, RotateCw, Share2, X } from "lucide-react";
import type { RefObject } from "react";
import { Avatar, IconButton, Menu, MenuItem } from "@/components/kit";
import { closeMiniApp, minimizeMiniApp, shareMiniApp } from "@/components/mini-apps/opening";
import { openExternalLink } from "@/platform/host";
import { useT } from "@/platform/i18n";
import type { MiniAppBot, MiniAppSession } from "@/server/api/records";

interface AppHeaderProps {
  title: string;
  bot: MiniAppBot;
  /** Once the server has answered. */
  session: MiniAppSession | null;
  /** Takes the focus when the app comes to the front. */
  firstButton: RefObject<HTMLButtonElement | null>;
  /** The page shows its own way back. */
  onBack?: () => void;
  /**
   * In OpenApp this mounts the frame anew if the session is open, and otherwise starts another
   * attempt at opening.
   */
  onReload: () => void;
}

/**
 * `onBack` switches the first button's label, icon and action together, so they can't disagree.
 * With it set, that button no longer closes the app, which is why the menu has a closing entry of
 * its own.
 */
export function AppHeader({ title, bot, session, firstButton, onBack, onReload }: AppHeaderProps) {
  const t = useT();
  return (
    <header className="text-first flex min-h-14 shrink-0 items-center gap-2 border-b border-border px-2 py-1.5 pt-[calc(var(--sat)+6px)]">
      <IconButton
        ref={firstButton}
        label={onBack ? t("Назад") : t("Закрыть")}
        onClick={onBack ?? closeMiniApp}
      >
        {onBack ? <ArrowLeft size={22} /> : <X size={22} />}
      </IconButton>
      <Avatar id={bot.id} avatarUrl={bot.avatar_url} className="size-9" />
      <div className="min-w-0 flex-1">
        <h1 className="truncate text-row leading-tight font-semibold">{title}</h1>
        <p className="truncate text-small leading-tight text-muted-foreground">
          @{bot.username} · {t("мини-приложение")}
        </p>
      </div>
      <IconButton label={t("Свернуть")} onClick={minimizeMiniApp}>
        <Minus size={22} />
      </IconButton>
      <Menu
        trigger={
          <IconButton label={t("Ещё")}>
            <MoreVertical size={20} />
          </IconButton>
        }
      >
        <MenuItem icon={<RotateCw size={18} />} onSelect={onReload}>
          {t("Обновить")}
        </MenuItem>
        {session && (
          <>
            <MenuItem
              icon={<Share2 size={18} />}
              onSelect={() => void shareMiniApp(session.title, session.bot.username)}
            >
              {t("Поделиться")}
            </MenuItem>
            <MenuItem icon={<ExternalLink size={18} />} onSelect={() => openExternalLink(session.url)}>
              {t("Открыть в браузере")}
            </MenuItem>
          </>
        )}
        <MenuItem icon={<X size={18} />} onSelect={closeMiniApp}>
          {t("Закрыть")}
        </MenuItem>
      </Menu>
    </header>
  );
}
