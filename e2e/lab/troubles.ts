import type { RunningService } from "../../service/index";

const POST = "POST /messages/";
const SYNC = "GET /messages/sync/";
const HOSTS = 5;

/** Between 0 and 1; the same numbers for the same seed. */
export function createRandom(seed: number): () => number {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

export interface Surroundings {
  service(): RunningService;
  /** Stops the service for so long. */
  restart(ms: number): Promise<void>;
  /** Loads one of the pages anew. */
  reload(): Promise<void>;
  /** A whole number from 1 up to this one. */
  upTo(most: number): number;
  pause(ms: number): Promise<void>;
  /** Takes the network away from one of the two for so long. */
  unplug(ms: number): Promise<void>;
}

/** Every third trouble. */
export const noConnection = ({ unplug }: Surroundings): Promise<void> => unplug(5000);

/**
 * In these cases a message arrives after the client has given it up, or the browser repeats a request by itself:
 * without `client_id` nobody can tell the copies apart.
 */
export const UNSOLVABLE_WITHOUT_ID: readonly string[] = [
  "messages that arrive after they were given up",
  "answers lost after storing",
  "everything slow",
];

/** Everything that goes wrong between two people who write to each other; each is over when its promise ends. */
export const troubles: Record<string, (around: Surroundings) => Promise<void>> = {
  async "sockets cut"({ service }) {
    service().cutSockets();
  },
  async "sockets refused"({ service, upTo, pause }) {
    const at = service();
    at.refuseSockets();
    at.cutSockets();
    await pause(upTo(1000));
    at.refuseSockets(undefined, false);
  },
  async "sockets frozen"({ service, upTo, pause }) {
    const at = service();
    at.freezeSockets();
    await pause(upTo(1000));
    at.freezeSockets(undefined, false);
  },
  async "messages cut off before they arrive"({ service, upTo }) {
    service().plan(POST, { cut: "before", times: upTo(3) });
  },
  async "answers lost after storing"({ service, upTo }) {
    service().plan(POST, { cut: "after", times: upTo(3) });
  },
  async "answers that break off"({ service, upTo }) {
    service().plan(POST, { cut: "midway", times: upTo(3) });
  },
  async "answers too late"({ service, upTo }) {
    service().plan(POST, { delayMs: 400 + upTo(800), times: upTo(3) });
  },
  async "messages that arrive after they were given up"({ service, upTo, pause }) {
    const at = service();
    at.plan(POST, { hold: "request", times: upTo(2) });
    await pause(500 + upTo(1000));
    at.release(POST);
  },
  async "a broken gateway"({ service, upTo }) {
    service().plan(POST, { status: 502, body: "Bad gateway", times: upTo(3) });
  },
  async "messages refused"({ service, upTo }) {
    service().plan(POST, { status: 400, body: { error: "Нет" }, times: upTo(3) });
  },
  async "older news after newer news"({ service, upTo }) {
    for (let at = upTo(4); at > 0; at--) service().plan(SYNC, { delayMs: upTo(900) });
  },
  async "no news"({ service, upTo }) {
    service().plan(SYNC, { cut: "after", times: upTo(8) });
  },
  async "everything slow"({ service, upTo, pause }) {
    const at = service();
    for (let host = 0; host < HOSTS; host++) at.host(host, { delayMs: upTo(300) });
    await pause(upTo(1500));
    for (let host = 0; host < HOSTS; host++) at.host(host, { delayMs: 0 });
  },
  async "dead hosts"({ service, upTo, pause }) {
    const at = service();
    const dead = Array.from({ length: upTo(HOSTS) }, () => upTo(HOSTS) - 1);
    for (const host of dead) at.host(host, { dead: true });
    await pause(upTo(1500));
    for (const host of dead) at.host(host, { dead: false });
  },
  async "a blocked mirror"({ service, upTo, pause }) {
    const at = service();
    const mirror = upTo(3) - 1;
    at.host(mirror, { forbidden: true });
    await pause(upTo(1500));
    at.host(mirror, { forbidden: false });
  },
  "the service starts anew": ({ restart, upTo }) => restart(upTo(500)),
  "a page loaded anew": ({ reload }) => reload(),
};
