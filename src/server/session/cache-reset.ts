import type { Directory } from "@capacitor/filesystem";
import { messageOf } from "@/platform/errors";
import { isIos, phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import { clearMessageCache, clearSessionCache } from "@/server/cache";
import { atMost } from "./waiting";

/** Small things that other features keep on the device; all of them can be made again. */
const LOCAL_KEYS = ["chat_participants_cache", "update_dismissed_version", "sound_pack"];

const STEPS: Record<string, () => unknown> = {
  messages: async () => {
    if (!(await clearMessageCache())) throw new Error("some may be left");
  },
  session: () => clearSessionCache({ keepDrafts: true }),
  localStorage: () => {
    for (const key of LOCAL_KEYS) localStorage.removeItem(key);
  },
  "sounds-flag": () => {
    const preferences = phonePlugin("Preferences");
    if (!preferences) throw new Error("no phone host");
    return preferences.remove({ key: "notification_sounds_synced" });
  },
  "sounds-files": () =>
    isIos() &&
    phonePlugin("Filesystem")?.rmdir({
      path: "Sounds",
      directory: "LIBRARY" as Directory.Library,
      recursive: true,
    }),
  "http-cache": async () => {
    if (!("caches" in globalThis)) return;
    await Promise.all((await caches.keys()).map((name) => caches.delete(name)));
  },
};

/** Forgets everything that can be fetched again, and starts anew. Sign-in, theme and unsent texts stay. */
export async function clearAppCache(): Promise<void> {
  appLog.info("cache reset");
  for (const [step, run] of Object.entries(STEPS)) {
    try {
      await atMost(Promise.resolve(run()));
    } catch (error) {
      appLog.warn(`cache reset: ${step} — ${messageOf(error)}`);
    }
  }
  location.replace("/chat");
}
