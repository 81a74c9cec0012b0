import { useEffect, useState } from "react";
import type { MiniAppLaunch } from "@/components/mini-apps/opening";
import { translate } from "@/platform/i18n";
import { api } from "@/server/api";
import type { MiniAppSession } from "@/server/api/records";
import { pageOrigin } from "./protocol";

export type Opening =
  | { state: "asked" }
  | { state: "failed"; text: string }
  | { state: "open"; session: MiniAppSession; origin: string };

/** The server's word for this launch, if its page may be shown at all. */
async function open({ botId, botName, url, chatId, startParam }: MiniAppLaunch): Promise<Opening> {
  const failed = (text: string): Opening => ({
    state: "failed",
    text: text || translate("Не удалось открыть приложение"),
  });
  try {
    const reply = await api.webappInit(botId, { url, chatId, startParam });
    const origin = pageOrigin(reply.url);
    if (!reply.url || !origin) return failed("");
    const { init_data = "", title = "", bot = { id: botId, username: botName } } = reply;
    return { state: "open", session: { url: reply.url, init_data, title, bot }, origin };
  } catch (error) {
    return failed(error instanceof Error ? error.message : "");
  }
}

/** Asks the server with each attempt; a late answer for another one changes nothing. */
export function useOpening(launch: MiniAppLaunch, attempt: number): Opening {
  const [opening, setOpening] = useState<Opening>({ state: "asked" });
  // biome-ignore lint/correctness/useExhaustiveDependencies: one launch keeps its fields; each attempt asks anew
  useEffect(() => {
    let isWanted = true;
    setOpening({ state: "asked" });
    void open(launch).then((answer) => isWanted && setOpening(answer));
    return () => {
      isWanted = false;
    };
  }, [launch.key, attempt]);
  return opening;
}
