/** The requests that reach beyond the app's own frame. */
import { closeMiniApp, isMiniAppOpen, miniAppState, minimizeMiniApp } from "@/components/mini-apps/opening";
import { navigate } from "@/platform/links";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { MiniAppSession } from "@/server/api/records";

/** An answer may come when another app is open: it acts only for its own launch. */
const isCurrent = (key: number) => miniAppState()?.key === key;

/** What is on its way to a bot, by launch: a second press on the page's button would tell the bot twice. */
const underWay = new Set<string>();

export async function sendData(key: number, { bot, init_data }: MiniAppSession, data: string): Promise<void> {
  const sent = `${key} ${data}`;
  if (underWay.has(sent)) return;
  underWay.add(sent);
  try {
    await api.webappSendData(bot.id, init_data, data);
    if (isCurrent(key)) closeMiniApp();
  } catch (error) {
    toastFailure(error, "Не удалось отправить данные боту");
  } finally {
    underWay.delete(sent);
  }
}

export async function openBotChat(key: number, { bot }: MiniAppSession): Promise<void> {
  minimizeMiniApp();
  try {
    const { chat_id } = await api.startBot(bot.id);
    if (!chat_id) throw new Error();
    // somebody may have brought the app back meanwhile
    if (isCurrent(key) && !isMiniAppOpen())
      navigate("/chat", { state: { chatId: chat_id, title: bot.username } });
  } catch (error) {
    toastFailure(error, "Не удалось открыть чат");
  }
}
