import { askConfirm } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import { type MiniAppRequest, miniAppState, restoreMiniApp, startMiniApp } from "./launch";

const miniAppConsentKey = (botId: string): string => `velk:webapp-ok:${botId}`;

/** Bots whose question is on screen: another tap doesn't ask a second time. */
export const askedBots = createStore<ReadonlySet<string>>(new Set());

const AGREED = "1";

async function mayOpen({ botId, botName }: MiniAppRequest): Promise<boolean> {
  const key = miniAppConsentKey(botId);
  if (readStored(key) === AGREED) return true;
  const question = translate(
    "Мини-приложение @{bot} откроется внутри OVK и узнает ваш ник и аватар. Открыть?",
    { bot: botName },
  );
  const isAgreed = await askConfirm(question, { ok: translate("Открыть"), danger: false });
  if (isAgreed) writeStored(key, AGREED, "device");
  return isAgreed;
}

/** Opens a bot's mini app, after a question the first time; one that was folded away comes back as it was. */
export async function openMiniApp(request: MiniAppRequest): Promise<void> {
  const { botId, url, startParam } = request;
  const running = miniAppState();
  if (running?.minimized && running.botId === botId && !url && !startParam) {
    restoreMiniApp();
    return;
  }
  if (askedBots.get().has(botId)) return;
  askedBots.set((bots) => new Set(bots).add(botId));
  try {
    if (await mayOpen(request)) startMiniApp(request);
  } finally {
    askedBots.set((bots) => new Set([...bots].filter((id) => id !== botId)));
  }
}
