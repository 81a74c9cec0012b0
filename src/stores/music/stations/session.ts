/** The station that one listens to: it plays by the server's clock, and the player follows. */
import { after, every, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { createStore, useStore } from "@/platform/store";
import { ApiError, api } from "@/server/api";
import type { StationPayload } from "@/server/api/records";
import {
  currentTrack,
  getPlayerState,
  hasFailed,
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
  /** The server's last answer. */
  data: StationPayload | null;
  /** True until the first answer. */
  joining: boolean;
}

const AWAY: StationSession = { stationId: null, data: null, joining: false };
const POLL_MS = 15_000;
const RETRY_MS = 1500;
/** How long after a change of tracks the server is asked: a little late, so that it knows the new one. */
const AFTER_CHANGE_MS = 150;
const SOONEST_MS = 200;
/** A smaller difference isn't corrected while playing: everybody would hear the jump. */
const DRIFT_SECONDS = 1.5;
/** Two start times nearer than this are the same start: clocks aren't more exact. */
const SAME_START_MS = 500;

const session = createStore<StationSession>(AWAY);
let samples: ClockSample[] = [];
let stopPolling = () => {};
let stopTimer: (() => void) | null = null;
let handleEnd: ((text: string) => void) | null = null;

/** The request under way. Another one asked for meanwhile follows it. */
let asking: symbol | null = null;
let isAskedAgain = false;
/** Rises with each answer to the owner's own action: requests from before don't know of it. */
let controls = 0;
/** When the item that plays was started, on the server's clock. */
let playedStart = 0;

export const useStation = (): StationSession => useStore(session);
export const joinedStation = session.get;

/** Sets who shows that the station has ended; one at a time. */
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

/** Listens to a station. `data` fills the screen until the first answer. */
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
  // before the player stops: it reports at once that the station was left
  reset();
  if (getPlayerState().live) stopPlayer();
  if (stationId) void api.leaveStation(stationId);
}

/** The player plays something else or nothing: leaves the station. */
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
  // a file that was lost on the way is loaded again: the listener may only have been in a tunnel
  if (!isLive(stationId) || currentTrack()?.id !== now.track.id || hasFailed()) start(payload);
  else if (station.paused) {
    pausePlayback();
    follow(payload);
  } else if (wasPaused || !isSameStart) {
    // the file may have ended, and the same track begins again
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
  // read again once the file has loaded, since the station runs on meanwhile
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
    // the station is paused by its owner: nothing must sound
    if (data?.station.paused) pausePlayback();
    // a browser that refused to play left the item where it stood after loading: on to the current second
    if (settling.isWaiting && data) seekLive(livePosition(data, serverNow()));
    void refresh();
  },
  left: giveUp,
});
subscribePlayer(() => {
  const { stationId } = session.get();
  if (!stationId) return;
  if (isLive(stationId)) settling.follow();
  // until the station plays, only a changed queue shows that the user has started something else
  else if (getPlayerState().queue !== queueBefore) giveUp();
});
if (typeof document !== "undefined") {
  listen(document, "visibilitychange", () => {
    if (document.visibilityState === "visible") void refresh();
  });
  // the station may have gone on to another track meanwhile
  listen(window, "online", () => void refresh());
}
