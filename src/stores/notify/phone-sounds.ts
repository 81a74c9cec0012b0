import type { Directory } from "@capacitor/filesystem";
import { toBase64 } from "@/platform/base64";
import { hostPlatform, isPhoneApp, type PhonePlugins, phonePlugin } from "@/platform/host";
import { appLog, describeLogValue } from "@/platform/log";
import { firstApi as api, mediaUrl } from "@/server/api";
import type { NotificationSound } from "@/server/api/records";

const VERSIONS_KEY = "notification_sounds_synced";
/** The plugin's own constant is this word; importing it would load the plugin's code into every browser. */
const LIBRARY = "LIBRARY" as Directory;
/** A slug from the server becomes the name of a file: nothing in it may lead out of the folder. */
const SAFE_SLUG = /^[A-Za-z0-9_-]+$/;

type Versions = Record<string, string>;

async function readVersions(preferences: PhonePlugins["Preferences"]): Promise<Versions> {
  const { value } = await preferences.get({ key: VERSIONS_KEY });
  try {
    return { ...JSON.parse(value ?? "{}") };
  } catch {
    return {};
  }
}

/** Copies the sounds that changed to where iOS looks for them when a push message names one. */
async function copyToLibrary(sounds: readonly NotificationSound[]): Promise<void> {
  const preferences = phonePlugin("Preferences");
  const files = phonePlugin("Filesystem");
  if (!preferences || !files) return;
  const versions = await readVersions(preferences);
  let hasNew = false;
  for (const { slug, caf_url, updated_at = "" } of sounds) {
    if (!slug || !caf_url || !SAFE_SLUG.test(slug) || versions[slug] === updated_at) continue;
    const response = await fetch(mediaUrl(caf_url));
    if (!response.ok) continue;
    await files.writeFile({
      path: `Sounds/${slug}.caf`,
      data: toBase64(await response.arrayBuffer()),
      directory: LIBRARY,
      recursive: true,
    });
    versions[slug] = updated_at;
    hasNew = true;
  }
  if (hasNew) await preferences.set({ key: VERSIONS_KEY, value: JSON.stringify(versions) });
}

/** Newer apps load the sounds by themselves. */
async function loadsItself(): Promise<boolean> {
  const answer = await phonePlugin("Voip")
    ?.lazySounds()
    .catch(() => undefined); // an older app
  if (!answer?.lazy) return false;
  if (answer.freedKB) {
    // not shown
    appLog.info(`sounds: каталог убран, освобождено ${Math.round(answer.freedKB / 1024)} МБ`);
  }
  return true;
}

/** Hands the user's notification sounds to the phone, which plays them with push messages. */
export async function syncNotificationSounds(): Promise<void> {
  if (!isPhoneApp()) return;
  try {
    if (await loadsItself()) return;
    const sounds = await api.getNotificationSounds();
    if (hostPlatform() === "ios") {
      await copyToLibrary(sounds);
      return;
    }
    await phonePlugin("Voip")?.syncSounds({
      sounds: sounds.flatMap(({ slug = "", name, url }) => (url ? [{ slug, name, url: mediaUrl(url) }] : [])),
    });
  } catch (error) {
    // not shown
    appLog.error(`Не удалось синхронизировать звуки уведомлений: ${describeLogValue(error)}`);
  }
}
