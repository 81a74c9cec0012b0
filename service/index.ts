/**
 * The local service. A request passes `app` and `traffic`, which keeps the log and plays faults, and is answered by one
 * of `resources/`; all they work with is in `context`. `chatting/` is what messages and posts have in common, `live` the
 * sockets, `store` the records on disk. `states` names what a new folder is filled with, out of `sample/`; `side-door`
 * is how tests look in and interfere.
 */
import { EventEmitter, once } from "node:events";
import { readFileSync } from "node:fs";
import type { Server } from "node:http";
import type { AddressInfo } from "node:net";
import { createAdaptorServer } from "@hono/node-server";
import { createApp, PRIMARY } from "./app";
import { BUCKET } from "./bucket";
import type { Env, Service, Settings } from "./context";
import { Files } from "./files";
import { Live } from "./live";
import { Lock } from "./lock";
import { Mailbox } from "./mail";
import { ObsPages } from "./obs-pages";
import { accountsOf } from "./profiles";
import { resources } from "./resources";
import { ownerOfObsKey } from "./resources/obs";
import { ICE_SERVERS } from "./resources/others";
import { startVisits } from "./sample/visits";
import { Sessions } from "./sessions";
import { createSideDoor, type SideDoor } from "./side-door";
import { type StateName, states } from "./states";
import { Store } from "./store";
import { Traffic } from "./traffic";

export { FolderInUse } from "./lock";
export { FRIENDS } from "./sample/people";
export { SAMPLE_ACCOUNTS } from "./states";
export { answerTile } from "./tiles";
export type { Intervention, LoggedRequest } from "./traffic";
export type { SideDoor };

/** Mirrors 1 to 3, the primary host and the backup host. */
const HOSTS = 5;

export interface ServiceOptions {
  /** Where everything lies; made when missing. */
  folder: string;
  /** Fills a folder without any account with this; one in use stays as it is. */
  state?: StateName;
  /** Sample people come online, write a line now and then, and answer. Not for tests: nothing stays put. */
  lively?: boolean;
  /** Wanted ports. When one of them is in use, or without any, free ones are taken. */
  ports?: readonly number[];
  /** Name or address in `origins`; 127.0.0.1 unless phones or other machines are to reach the service. */
  hostname?: string;
  /** Pages beside those of this machine that may call the service. */
  pageOrigins?: readonly string[];
  /** Answers the side door over HTTP too. For development and tests only: it opens every account. */
  sideDoor?: boolean;
  settings?: Partial<Settings>;
  /** Where e-mail codes are printed; the console unless said otherwise. */
  print?: (line: string) => void;
}

/** The running service, with the side door's operations. */
export interface RunningService extends SideDoor {
  /** In the client's order: mirrors 1 to 3, primary, backup. */
  origins: string[];
  /** The public address of the bucket, ending in "/", for `bucket` in the client's settings. */
  bucket: string;
  service: Service;
  /** Says where people find the client, for whoever starts a second run. */
  tellAddress(address: string): void;
  close(): Promise<void>;
}

/** Fails with `FolderInUse` when another run writes the folder. */
export async function startService(options: ServiceOptions): Promise<RunningService> {
  const lock = await Lock.take(options.folder);
  try {
    return await start(options, lock);
  } catch (error) {
    lock.release();
    throw error;
  }
}

async function start(options: ServiceOptions, lock: Lock): Promise<RunningService> {
  const store = new Store(options.folder);
  const now = createClock();
  const settings: Settings = {
    accessTokenSeconds: 30 * 60,
    uploadLimit: 2 * 1024 ** 3,
    processingMs: 1500,
    loseChunk: null,
    ignoresClientId: false,
    passwordCost: 2 ** 14,
    callRingMs: 45_000,
    callGoneMs: 20_000,
    callSilentMs: 12_000,
    callFrames: { lateMs: 0, twice: false },
    obsPageGoneMs: 10_000,
    newestApp: { version: packageVersion() },
    webHost: "https://ovk.invalid",
    ...options.settings,
  };
  const origins: string[] = [];
  const sessions = new Sessions(store, settings, now);
  const happenings = new EventEmitter().setMaxListeners(0); // every resource may listen
  const mediaChecks: Array<(userId: string, key: string) => boolean> = [];
  const files = new Files(
    store,
    () => sessions.secret("media"),
    () => service.address(),
    mediaChecks,
  );
  const live = new Live({
    sessions,
    now,
    presence: (userId, online) => service.tell("presence", userId, online),
    socket: (caller, socket, isOpen) =>
      service.tell(isOpen ? "socketOpened" : "socketClosed", caller, socket),
  });

  const obsPages = new ObsPages({
    ownerOf: (key) => ownerOfObsKey(service, key),
    iceServers: ICE_SERVERS,
    tellUser: (userId, signal) => live.send([userId], { type: "obs_signal", data: signal }),
    goneMs: () => settings.obsPageGoneMs,
  });

  const service: Service = {
    store,
    settings,
    sessions,
    files,
    live,
    obsPages,
    mail: new Mailbox(store, options.print ?? ((line) => console.log(line))),
    address: () => origins[PRIMARY] ?? "",
    now,
    push: (userIds, data, { outer = "notification" } = {}) => live.send(userIds, { type: outer, data }),
    isOnline: (userId) => live.isOnline(userId),
    onFrame: (type, handler) => live.onFrame(type, handler),
    signMedia: (key) => files.signForRecords(key),
    allowMedia: (check) => mediaChecks.push(check),
    on: (what, handler) => {
      happenings.on(what, handler as (...details: unknown[]) => void);
    },
    tell: (what, ...details) => {
      happenings.emit(what, ...details);
    },
  };
  service.on("presence", (userId) => {
    const account = accountsOf(service).get(userId);
    if (account) {
      accountsOf(service).put({ ...account, profile: { ...account.profile, last_seen: now() } });
    }
  });

  const traffic = new Traffic(HOSTS, now);
  const sideDoor = createSideDoor(service, traffic, () => {
    traffic.reset();
    live.reset();
    obsPages.reset();
    service.mail.forget();
    store.clear();
    service.tell("reset");
  });
  const app = createApp({
    service,
    traffic,
    resources,
    pageOrigins: options.pageOrigins ?? [],
    sideDoor: options.sideDoor ? sideDoor : null,
  });
  const createServer = (host: number): Server => {
    const server = createAdaptorServer({
      fetch: (request, env) => app.fetch(request, { ...env, host } as Env["Bindings"]),
      overrideGlobalObjects: false, // tests share this process
    }) as Server;
    server.on("connection", (socket) => traffic.watch(host, socket));
    server.on("upgrade", (request, socket, head) => {
      if (host < PRIMARY) socket.destroy();
      else if (!obsPages.upgrade(request, socket, head)) live.upgrade(request, socket, head);
    });
    return server;
  };
  // other machines get in only when a name for them was given
  const servers = await listen(createServer, options.hostname ? undefined : "127.0.0.1", options.ports);
  for (const server of servers) {
    const { port } = server.address() as AddressInfo;
    origins.push(`http://${options.hostname ?? "127.0.0.1"}:${port}`);
  }

  lock.tell({ port: Number(new URL(origins[0] ?? "").port), address: origins[0] });

  if (options.state) await fillOnce(service, states[options.state]);
  if (options.lively) startVisits({ service, origins });

  return {
    ...sideDoor,
    origins,
    bucket: `${origins[0]}/${BUCKET}/`,
    service,
    tellAddress: (address) => lock.tell({ address }),
    close: async () => {
      // before the ports are closed: a second Ctrl+C may end the process meanwhile
      store.flush();
      service.tell("closing");
      traffic.release();
      live.close();
      obsPages.close();
      await Promise.all(servers.map(closeServer));
      store.close();
      lock.release();
    },
  };
}

/** Fills a service without accounts, and one whose filling was broken off: a mark stands until it is complete. */
async function fillOnce(service: Service, fill: (service: Service) => Promise<void>): Promise<void> {
  const { store } = service;
  const marks = store.collection("filling");
  const isHalfFilled = marks.all().length > 0;
  if (!isHalfFilled && accountsOf(service).all().length > 0) return;
  if (isHalfFilled) {
    store.clear();
    service.tell("reset");
  }
  marks.put({ id: "begun" });
  store.flush();
  await fill(service);
  store.flush(); // the records first: the mark may go only when they are there
  marks.remove("begun");
  store.flush();
}

/** Strictly rising, so that two records never share a time and a page never ends inside one. */
function createClock(): () => string {
  let last = 0;
  return () => {
    last = Math.max(Date.now(), last + 1);
    return new Date(last).toISOString();
  };
}

/**
 * All five have equally many digits: the client tells origins apart by how an address begins, and ":4601" also
 * begins ":46011". Free ports always have five.
 */
async function listen(
  create: (host: number) => Server,
  address: string | undefined,
  wanted: readonly number[] = [],
): Promise<Server[]> {
  const servers: Server[] = [];
  try {
    for (let host = 0; host < HOSTS; host++) {
      const server = create(host);
      server.listen(wanted[host] ?? 0, address);
      await once(server, "listening");
      servers.push(server);
    }
    return servers;
  } catch (error) {
    await Promise.all(servers.map(closeServer));
    if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE" || wanted.length === 0) throw error;
    return listen(create, address);
  }
}

function closeServer(server: Server): Promise<void> {
  return new Promise((resolve) => {
    server.close(() => resolve());
    server.closeAllConnections();
  });
}

function packageVersion(): string {
  const file = readFileSync(new URL("../package.json", import.meta.url), "utf8");
  return (JSON.parse(file) as { version: string }).version;
}
