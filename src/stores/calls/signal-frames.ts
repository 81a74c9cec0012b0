/** How the frames of calls are looked at before anybody trusts them. */
import { liveKind } from "@/stores/live";
import type { IncomingCallInfo, SignalData, SignalType } from "./signals";

type Fields = Record<string, unknown>;

const isFields = (value: unknown): value is Fields => typeof value === "object" && value !== null;
const textIn = (value: unknown): string => (typeof value === "string" ? value : "");

const TEXTS = ["call_id", "chat_id", "from_user_id", "from_username", "chat_name", "call_type", "status"];
const RECORDS = ["offer", "answer", "candidate"];

/** Null when a part has a form that no engine could use. */
function readSignal(fields: Fields): SignalData | null {
  const isMissing = (value: unknown) => value === undefined || value === null;
  const isWhole =
    TEXTS.every((key) => isMissing(fields[key]) || typeof fields[key] === "string") &&
    RECORDS.every((key) => isMissing(fields[key]) || isFields(fields[key])) &&
    (isMissing(fields.peers) ||
      (Array.isArray(fields.peers) && fields.peers.every((id) => typeof id === "string")));
  return isWhole ? (fields as SignalData) : null;
}

/** An announced call; null without whoever calls. */
function readInvite(fields: Fields): { info: IncomingCallInfo; isGroup: boolean } | null {
  const [callId, chatId, fromUserId] = [fields.call_id, fields.chat_id, fields.from_user_id].map(textIn) as [
    string,
    string,
    string,
  ];
  if (!callId || !chatId || !fromUserId) return null;
  const info: IncomingCallInfo = {
    callId,
    chatId,
    fromUserId,
    fromUsername: textIn(fields.from_username),
    fromUserAvatar: textIn(fields.from_user_avatar) || null,
    callType: textIn(fields.call_type) || "audio",
    chatName: textIn(fields.chat_name),
  };
  return { info, isGroup: fields.group === "1" || fields.group === true };
}

const SIGNALS: readonly SignalType[] = [
  "call_accept",
  "call_reject",
  "call_end",
  "call_peers",
  "call_handled_elsewhere",
  "webrtc_offer",
  "webrtc_answer",
  "webrtc_ice_candidate",
  "webrtc_media",
];

export const callKinds = {
  /** The signal, which a busy client answers. */
  invite: liveKind("call_invite", readInvite),
  /** The notification: of groups, and on phones of every call. */
  incoming: liveKind("incoming_call", readInvite),
  signals: SIGNALS.map((type) => [type, liveKind(type, readSignal)] as const),
};
