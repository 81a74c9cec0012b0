/*
 * Applies the account's theme once per mount: an id in the loaded profile goes first, else a
 * client with an access token asks the server.
 */
import { useEffect } from "react";
import { firstApi as api, hasAccessToken } from "@/server/api";
import { ownProfile } from "@/stores/profile";
import { syncActiveThemeFromServer, themeChoices } from "@/stores/theme";

async function followProfileTheme(): Promise<void> {
  const known = ownProfile.get()?.active_theme;
  if (known) return syncActiveThemeFromServer(known);
  if (!hasAccessToken()) return;
  // Must be read before the request, or choices made meanwhile would count as older.
  const askedAt = themeChoices();
  const { active_theme } = await api.getCurrentUser();
  await syncActiveThemeFromServer(active_theme, askedAt);
}

/** The theme chosen on another device holds here too. */
export function ActiveThemeSync() {
  useEffect(() => void followProfileTheme().catch(() => {}), []);
  return null;
}
