/*
 * Logs how calls connect: which kinds of ICE servers are at hand, how a connection's state changes
 * and which path its media take. Candidate lines from both sides are tallied by type in one shared
 * map, and the state line reads the tallies out once a connection connects, fails or drops. The
 * map is keyed by the shortened peer id, so tallies add up over connections to the same peer until
 * a reset clears them.
 */
import { appLog } from "@/platform/log";
import { selectedPair } from "./selected-pair";

export interface IceServer {
  urls: string | string[];
  username?: string;
  credential?: string;
}

export type IceSource = "server" | "cached" | "none" | "retry";

const SOURCES: Record<IceSource, string> = {
  server: "с сервера", // not translated
  cached: "сохранённые", // not translated
  none: "нет", // not translated
  retry: "с сервера (повтор)", // not translated
};

type Counts = Map<string, number>;
const candidates = new Map<string, { local: Counts; remote: Counts }>();

/**
 * Null, undefined and an empty id all become "?", so such calls share one tally.
 */
const short = (peerId: string | null | undefined): string => peerId?.slice(0, 8) || "?";

const hasScheme = (list: readonly IceServer[], scheme: RegExp): boolean =>
  list.some(({ urls }) => [urls].flat().some((url) => scheme.test(url)));

/** Whether calls get through where two networks can't see each other. */
export const hasTurn = (list: readonly IceServer[]): boolean => hasScheme(list, /^turns?:/);

function count(side: "local" | "remote", peerId: string | null, line: string): void {
  // "… typ relay raddr …" gives "relay". A line without a type isn't counted.
  const type = /\btyp (\S+)/.exec(line)?.[1];
  if (!type) return;
  const peer = short(peerId);
  const known = candidates.get(peer) ?? { local: new Map(), remote: new Map() };
  known[side].set(type, (known[side].get(type) ?? 0) + 1);
  candidates.set(peer, known);
}

const written = (counts: Counts): string =>
  [...counts].map(([type, number]) => `${type}×${number}`).join(" ") || "нет"; // not translated

/** Logs how calls connect: nothing else in a problem report tells why one didn't. */
export const callDiagnostics = {
  ice(list: readonly IceServer[], source: IceSource): void {
    const turn = hasTurn(list);
    const stun = hasScheme(list, /^stun:/) ? " + stun" : "";
    appLog[turn ? "info" : "warn"](`call ice ${SOURCES[source]}: ${turn ? "turn" : "без turn"}${stun}`);
  },
  local: (peerId: string | null, line: string): void => count("local", peerId, line),
  remote: (peerId: string | null, line: string): void => count("remote", peerId, line),
  state(peerId: string | null, state: string): void {
    const peer = short(peerId);
    // False in other states and undefined when nothing was counted for this peer; either way the
    // line goes out without tallies.
    const known = ["connected", "failed", "disconnected"].includes(state) && candidates.get(peer);
    const found = known ? ` · кандидаты наши ${written(known.local)}, их ${written(known.remote)}` : ""; // not translated
    appLog[state === "failed" ? "warn" : "info"](`call ${peer} ${state}${found}`);
  },
  async path(peerId: string | null, connection: RTCPeerConnection): Promise<void> {
    try {
      const stats = await connection.getStats();
      const pair = selectedPair(stats);
      if (!pair) return;
      const local = stats.get(pair.localCandidateId ?? "");
      const remote = stats.get(pair.remoteCandidateId ?? "");
      // Only a local candidate that goes through a relay has this field, so a direct path shows no
      // such suffix.
      const relay = local?.relayProtocol ? ` (turn по ${local.relayProtocol})` : ""; // not translated
      const from = `${local?.candidateType ?? "?"}/${local?.protocol ?? "?"}${relay}`;
      appLog.info(`call ${short(peerId)} путь ${from} ↔ ${remote?.candidateType ?? "?"}`);
    } catch {
      // the connection was closed meanwhile
    }
  },
  /** A new connection to this person. */
  reset(peerId: string | null): void {
    candidates.delete(short(peerId));
  },
};
