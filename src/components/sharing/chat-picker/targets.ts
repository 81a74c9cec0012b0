import { translate } from "@/platform/i18n";
import type { Chat } from "@/server/api/records";

export type TargetKind = "saved" | "channel" | "group" | "direct" | "wall";

/** One place that something can be sent to. */
export interface ForwardTarget {
  /** The chat, or "wall". */
  id: string;
  title: string;
  kind: TargetKind;
  /** The other side of a direct chat. */
  peerId?: string;
  avatar?: string | null;
}

function toTarget(chat: Chat, myId: string | undefined): ForwardTarget {
  const { id, name, avatar_url: avatar } = chat;
  if (chat.kind === "saved") return { id, title: translate("Избранное"), kind: "saved" };
  if (chat.kind === "channel") return { id, title: name || translate("Канал"), kind: "channel", avatar };
  if (chat.is_group) return { id, title: name || translate("Группа"), kind: "group", avatar };
  const peer = chat.participants?.find((person) => person.id !== myId);
  // named here: the bot's own name isn't translated
  const ownTitle = chat.kind === "ideabox" ? translate("Долгий ящик") : chat.kind === "system" && name;
  return {
    id,
    title: ownTitle || peer?.username || name || translate("Чат"),
    kind: "direct",
    peerId: peer?.id,
    avatar: peer?.avatar_url,
  };
}

/** The chats as targets in their own order, the saved chat first; secret chats take nothing from outside. */
export function forwardTargets(
  chats: readonly Chat[],
  myId: string | undefined,
  includeChannels = false,
  excludeChatId?: string,
): ForwardTarget[] {
  const targets = chats
    .filter(
      ({ id, kind }) => kind !== "secret" && id !== excludeChatId && (includeChannels || kind !== "channel"),
    )
    .map((chat) => toTarget(chat, myId));
  const isSaved = ({ kind }: ForwardTarget) => kind === "saved";
  return [...targets.filter(isSaved), ...targets.filter((target) => !isSaved(target))];
}

/** The targets in the places they had before, new ones behind them. */
export function inKnownPlaces(
  targets: readonly ForwardTarget[],
  known: readonly string[],
): readonly ForwardTarget[] {
  const places = new Map(known.map((id, at) => [id, at]));
  const placeOf = ({ id }: ForwardTarget) => places.get(id) ?? known.length;
  return targets.toSorted((a, b) => placeOf(a) - placeOf(b));
}
