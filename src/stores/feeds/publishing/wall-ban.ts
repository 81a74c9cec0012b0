import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { ApiError } from "@/server/api";
import type { WallBan } from "@/server/api/records";
import { patchWall } from "@/stores/chats";

/** A refusal may say that the user is banned from the Wall: true when it did, and they know it now. */
export function handleWallBanError(error: unknown): boolean {
  if (!(error instanceof ApiError)) return false;
  const ban = (error.body as { wall_ban?: WallBan | null } | null | undefined)?.wall_ban;
  if (!ban) return false;
  patchWall({ ban });
  // the live event says the same
  toast.error(translate("Вам запретили писать на Стену"), { id: "wall-ban" });
  return true;
}
