import { Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { createStore } from "@/platform/store";
import { liveKind } from "@/stores/live";
import { fetchedPeople } from "../people";
import { callsState, isCallUp } from "../session/state";
import type { SignalSink } from "../signals";
import { ObsRelay } from "./ObsRelay";
import { callSources, type OwnStreams } from "./sources";

interface BroadcastState {
  isOn: boolean;
  /** Pages that are open, connected or not. */
  pages: number;
}

const OFF: BroadcastState = { isOn: false, pages: 0 };

export const broadcastState = createStore(OFF);

interface BroadcastingEngine extends OwnStreams {
  /** Tells the others in the call. */
  setBroadcasting(isOn: boolean): void;
}

interface BroadcastOptions {
  socket: SignalSink;
  iceServers: RTCIceServer[];
  engines: Record<"pair" | "group", BroadcastingEngine>;
}

/** Gives the running call to broadcast software while the user wants it. */
export class Broadcast {
  readonly #relay: ObsRelay;
  readonly #cleanup = new Cleanup();
  #isFollowing = false;

  constructor(private readonly options: BroadcastOptions) {
    this.#relay = new ObsRelay({
      send: (signal) => options.socket.send({ type: "obs_signal", data: { ...signal } }),
      sources: () => callSources(callsState.get(), options.engines),
      iceServers: () => options.iceServers,
      onPages: (pages) => broadcastState.set((state) => ({ ...state, pages })),
    });
    this.#cleanup.add(
      liveKind("obs_signal", (fields) => fields).hear((signal) => this.#relay.handle(signal)),
    );
    this.#cleanup.add(callsState.subscribe(this.#followSoon));
    this.#cleanup.add(fetchedPeople.subscribe(this.#followSoon));
    this.#cleanup.add(on("velk:mic-track", this.#followSoon));
  }

  start(): void {
    if (!isCallUp(callsState.get())) return;
    this.#relay.start();
    broadcastState.set((state) => ({ ...state, isOn: true }));
    this.#followSoon();
  }

  stop(): void {
    this.#relay.stop();
    broadcastState.set(OFF);
    this.#followSoon();
  }

  /** Closes the connections to all pages. They need no server, so a page with an old link would go on watching. */
  dropPages(): void {
    if (!this.#relay.active) return;
    this.#relay.stop();
    this.#relay.start();
  }

  dispose(): void {
    this.#cleanup.run();
    this.stop();
  }

  /** Looks a moment later: while a call moves to the group engine it seems to be over. */
  #followSoon = (): void => {
    if (this.#isFollowing) return;
    this.#isFollowing = true;
    queueMicrotask(() => {
      this.#isFollowing = false;
      this.#follow();
    });
  };

  #follow(): void {
    const state = callsState.get();
    if (this.#relay.active && !isCallUp(state)) this.stop();
    for (const name of ["pair", "group"] as const) {
      this.options.engines[name].setBroadcasting(this.#relay.active && state[name].state !== "idle");
    }
    this.#relay.sync();
  }
}
