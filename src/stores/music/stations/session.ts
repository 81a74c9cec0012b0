/** The station that one listens to: it plays by the server's clock, and the player follows. */
import { after, every, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { createStore, useStore } from "@/platform/store";
import { ApiError, api } from "@/server/api";
import type { StationPayload } from "@/server/api/records";
import {
  currentTrack,
  getPlayerState,
  pausePlayback,
  playLive,
  readPosition,
  resumePlayback,
  seekLive,
  setLiveHandlers,
  stopPlayer,
  subscribePlayer,
} from "@/stores/player";
import { toPlayerTrack } from "../playlists";
import { playlistDisplayName } from "../texts";
import { addSample, type ClockSample, livePosition, nextStart, sampleOf, serverTime } from "./clock";
import { Settling } from "./Settling";

interface StationSession {
  stationId: string | null;
  /** As the server said last. */
  data: StationPayload | null;
  /** Until its first answer. */
  joining: boolean;
}

const AWAY: StationSession = { stationId: null, data: null, joining: false };
const POLL_MS = 15_000;
const RETRY_MS = 1500;
/** So long after the server has changed the track it is asked for the new one. */
const AFTER_CHANGE_MS = 150;
const SOONEST_MS = 200;
/** Less isn't worth a jump that everybody hears. */
const DRIFT_SECONDS = 1.5;
/** Two starts of one track lie further apart than clocks are wrong. */
const SAME_START_MS = 500;

const session = createStore<StationSession>(AWAY);
let samples: ClockSample[] = [];
let stopPolling = () => {};
let stopTimer: (() => void) | null = null;
let handleEnd: ((text: string) => void) | null = null;

/** The question under way; another one that is wanted meanwhile follows it. */
let asking: symbol | null = null;
let isAskedAgain = false;
/** Rises when the owner's own action was answered: what was asked before knows nothing of it. */
let controls = 0;
/** When the item that plays was started, on the server's clock. */
let playedStart = 0;

export const useStation = (): StationSession => useStore(session);
export const joinedStation = session.get;

/** Who shows that a station is over; one at a time. */
export const setStationEndedHandler = (handler: ((text: string) => void) | null): void => {
  handleEnd = handler;
};

const isLive = (id: string | null): boolean => id !== null && getPlayerState().live?.stationId === id;
const serverNow = (): number => serverTime(samples, Date.now());

const settling = new Settling(() => {
  const { data, stationId } = session.get();
  if (!data?.now || data.station.paused || !isLive(stationId)) return null;
  return livePosition(data, serverNow()) - readPosition();
});

function plan(delayMs: number): void {
  stopTimer?.();
  stopTimer = after(delayMs, () => {
    stopTimer = null;
    void refresh();
  });
}

function reset(): void {
  stopPolling();
  stopTimer?.();
  stopPolling = () => {};
  stopTimer = null;
  asking = null;
  isAskedAgain = false;
  settling.stop();
  session.set(AWAY);
}

/** Listens to a station; what is known of it already fills the screen until the first answer. */
export function joinStation(id: string, data: StationPayload | null = null): Promise<void> {
  if (session.get().stationId === id) return refresh();
  leaveJoinedStation();
  session.set({ stationId: id, data, joining: true });
  queueBefore = getPlayerState().queue;
  stopPolling = every(POLL_MS, () => void refresh());
  return refresh();
}

export function leaveJoinedStation(): void {
  const { stationId } = session.get();
  // first: the player tells at once that it has left
  reset();
  if (getPlayerState().live) stopPlayer();
  if (stationId) void api.leaveStation(stationId);
}

/** Somebody else plays now, or nothing: the station needn't wait for this listener. */
function giveUp(): void {
  const { stationId } = session.get();
  reset();
  if (stationId) void api.leaveStation(stationId);
}

async function ask(id: string): Promise<StationPayload | "gone" | null> {
  const askedAt = Date.now();
  try {
    const payload = await api.listenStation(id);
    samples = addSample(samples, sampleOf(askedAt, Date.now(), payload.server_now));
    return payload;
  } catch (error) {
    return error instanceof ApiError && error.gone ? "gone" : null;
  }
}

async function refresh(): Promise<void> {
  const { stationId } = session.get();
  if (!stationId) return;
  if (asking) {
    isAskedAgain = true;
    return;
  }
  const question = Symbol(stationId);
  const controlsBefore = controls;
  asking = question;
  const reply = await ask(stationId);
  if (asking !== question) return; // it was left meanwhile
  asking = null;
  const isOld = reply !== "gone" && controls !== controlsBefore;
  if (reply === "gone") end(stationId);
  else if (!reply) plan(RETRY_MS);
  else if (!isOld) apply(reply);
  if (isAskedAgain || isOld) {
    isAskedAgain = false;
    await refresh();
  }
}

function end(id: string): void {
  const wasLive = isLive(id);
  reset();
  if (wasLive) stopPlayer();
  handleEnd?.(translate("Эфир закончился"));
}

/** What the server answers to an action of the owner's. */
export function applyStation(payload: StationPayload): void {
  controls += 1;
  apply(payload);
}

function apply(payload: StationPayload): void {
  const { station, now } = payload;
  const { stationId, data } = session.get();
  if (station.id !== stationId) return;
  const wasPaused = data?.station.paused === true;
  session.set({ stationId, data: payload, joining: false });
  stopTimer?.();
  stopTimer = null;
  if (!now) {
    pausePlayback();
    return;
  }
  const isSameStart = Math.abs(now.started_at - playedStart) < SAME_START_MS;
  playedStart = now.started_at;
  if (!isLive(stationId) || currentTrack()?.id !== now.track.id) start(payload);
  else if (station.paused) {
    pausePlayback();
    follow(payload);
  } else if (wasPaused || !isSameStart) {
    // the same track may come round again, after the file has ended
    settling.start();
    seekLive(livePosition(payload, serverNow()));
    void resumePlayback();
  } else if (getPlayerState().playing || getPlayerState().liveMuted) follow(payload);

  const changesAt = nextStart(payload);
  if (changesAt !== undefined) plan(Math.max(SOONEST_MS, changesAt - serverNow() + AFTER_CHANGE_MS));
}

function follow(payload: StationPayload): void {
  const wanted = livePosition(payload, serverNow());
  if (Math.abs(readPosition() - wanted) > DRIFT_SECONDS) seekLive(wanted);
}

function start(payload: StationPayload): void {
  const { station, now } = payload;
  if (!now) return;
  const info = { stationId: station.id, name: playlistDisplayName(station) };
  // asked again when the media is there: loading takes its time too
  const startAt = () => livePosition(session.get().data ?? payload, serverNow());
  settling.start();
  void playLive(toPlayerTrack(now.track, "track"), startAt, info, !station.paused);
}

// --- what the player and the page tell

/** What was in the player when the joining began. */
let queueBefore: unknown = null;

setLiveHandlers({
  ended: () => {
    if (!stopTimer) void refresh();
  },
  resumed: () => {
    const { data } = session.get();
    // of a station that its owner holds nothing is heard
    if (data?.station.paused) pausePlayback();
    // a browser that allowed no sound by itself held the item at the second of its loading
    if (settling.isWaiting && data) seekLive(livePosition(data, serverNow()));
    void refresh();
  },
  left: giveUp,
});
subscribePlayer(() => {
  const { stationId } = session.get();
  if (!stationId) return;
  if (isLive(stationId)) settling.follow();
  // while it connects the player doesn't tell: it is with something else
  else if (getPlayerState().queue !== queueBefore) giveUp();
});
if (typeof document !== "undefined") {
  listen(document, "visibilitychange", () => {
    if (document.visibilityState === "visible") void refresh();
  });
}
