import { copyText } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { currentSession } from "../session/actions";
import { broadcastState } from "./Broadcast";
import { obsLink } from "./link";
import type { ObsVideo } from "./signals";

export function toggleBroadcast(): void {
  const broadcast = currentSession()?.broadcast;
  if (broadcastState.get().isOn) broadcast?.stop();
  else broadcast?.start();
}

async function fetchKey(isNew: boolean): Promise<string> {
  const key = await api.obsKey(isNew);
  if (!key) throw new Error(translate("Не удалось получить ссылку для OBS"));
  return key;
}

/** Some browsers let a page copy only right after the press: the clipboard gets the link before it is known. */
async function copyLink(
  fetching: Promise<string>,
  linkOf: (key: string) => string,
  done: string,
): Promise<void> {
  const failure = fetching.then(
    () => translate("Не удалось скопировать ссылку"),
    (error: Error) => error.message,
  );
  try {
    await copyText(fetching.then(linkOf));
    toast.success(translate(done));
  } catch {
    toast.error(await failure);
  }
}

/** For the whole call or one person; without a view it brings sound only. */
export const copyBroadcastLink = (personId: string | null, view: ObsVideo | null): Promise<void> =>
  copyLink(fetchKey(false), (key) => obsLink(key, personId, view), "Ссылка для OBS скопирована");

/** Makes a new link. The old ones end, also for pages that are connected right now. */
export function renewBroadcastLink(): Promise<void> {
  const fetching = fetchKey(true);
  fetching.then(
    () => currentSession()?.broadcast?.dropPages(),
    () => {},
  );
  return copyLink(fetching, (key) => obsLink(key), "Новая ссылка скопирована — прежние больше не работают");
}
