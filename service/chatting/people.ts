/*
 * Answers who a person is inside a chat: how they look beside a message or in a list, what role
 * they hold in a group, and whether one has blocked another. The shapes are built from the account
 * collection at each call, and a missing account gives a blank or is left out instead of failing.
 */
import type { ChatParticipant, MessageSender, ProfileRecord } from "@/server/api/records";
import type { Service } from "../context";
import { accountsOf, shownProfile, showsOnline } from "../profiles";
import type { Account } from "../records";
import type { Collection } from "../store";
import { GROUP_RIGHTS, isFeed, memberOf, type Room } from "./rooms";

export interface Block {
  /** `<who blocked>/<whom>` */
  id: string;
  by: string;
  whom: string;
}

export const blocks = (service: Service): Collection<Block> => service.store.collection<Block>("blocks");

export const profileOf = (service: Service, userId: string): ProfileRecord | undefined =>
  accountsOf(service).get(userId)?.profile;

export const nameOf = (service: Service, userId: string): string =>
  profileOf(service, userId)?.username ?? "";

/**
 * Works in one direction only, since the key is ordered: a block of B by A is stored under `A/B`
 * and says nothing about `B/A`. Whoever needs both directions asks twice, as `requireNoBlock`
 * does.
 */
export const hasBlocked = (service: Service, by: string, whom: string): boolean =>
  blocks(service).get(`${by}/${whom}`) !== undefined;

/** A person beside a message, a comment or a vote. */
export function senderOf(service: Service, userId: string): MessageSender {
  const profile = profileOf(service, userId);
  // Messages can outlast the account that sent them, so an unknown id still gives a sender,
  // without a name or picture.
  if (!profile) return { id: userId, username: "", avatar_url: null };
  return {
    id: userId,
    username: profile.username,
    avatar_url: profile.avatar_url ?? null,
    is_online: showsOnline(service, profile),
  };
}

/** A person as a name and a picture. */
export function faceOf(service: Service, userId: string) {
  const { id, username = "", avatar_url } = senderOf(service, userId);
  return { id, username, avatar_url };
}

/** A person as lists and cards show them. */
export function personOf(service: Service, account: Account): ChatParticipant {
  // Name, picture and last seen come from the shown profile, but the online state is worked out
  // from the stored one.
  const profile = shownProfile(account);
  return {
    id: profile.id,
    username: profile.username,
    avatar_url: profile.avatar_url ?? null,
    is_online: showsOnline(service, account.profile),
    last_seen: profile.last_seen ?? null,
    is_bot: profile.is_bot === true,
    aura_color: profile.aura_color ?? "",
    aura_text: profile.aura_text ?? "",
    ...(profile.is_bot && {
      readonly_bot: profile.readonly_bot === true,
      webapp_url: profile.webapp_url ?? "",
      webapp_title: profile.webapp_title ?? "",
    }),
  };
}

/** Everybody in the chat by name; a channel doesn't name its subscribers. */
export function participantsOf(service: Service, room: Room): ChatParticipant[] {
  if (isFeed(room)) return [];
  return Object.keys(room.members).flatMap((id) => {
    const account = accountsOf(service).get(id);
    return account ? [personOf(service, account)] : [];
  });
}

export function groupRoleOf(
  room: Room,
  userId: string,
): Pick<ChatParticipant, "group_role" | "group_rights"> {
  // The owner is recognised before any rights are read, and gets a copy, so that changing the
  // result can't alter the shared list.
  if (room.creator === userId) return { group_role: "owner", group_rights: [...GROUP_RIGHTS] };
  const { rights } = memberOf(room, userId);
  // An empty rights list still counts as truthy, so it gives an admin without rights, not a plain
  // member.
  return { group_role: rights ? "admin" : "member", group_rights: rights ?? [] };
}
