import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { ApiError } from "@/server/http";
import { loadSecretChats, type SecretChats } from "@/server/secret";

/** Why it failed, where the server or we have said it; what an engine says of cryptography helps nobody. */
export const reasonOf = (error: unknown, otherwise: string): string =>
  (error instanceof ApiError && error.message) || translate(otherwise);

/** The routines, or null after telling the user that this device has none. */
export async function loadTransfers(): Promise<SecretChats | null> {
  const secret = await loadSecretChats();
  if (secret.secretSupported()) return secret;
  toast.error(translate("На этом устройстве секретные чаты не поддерживаются"));
  return null;
}
