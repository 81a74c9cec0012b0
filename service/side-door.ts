import type { DeviceInfo, ProfileRecord, TokenPair } from "@/server/api/records";
import { refuse, type Service, type Settings } from "./context";
import type { ConnectionView, ReceivedFrame } from "./live";
import type { PageFrame } from "./obs-pages";
import { accountsOf, changeOwn, createAccount, isSameName, type NewAccount } from "./profiles";
import type { Account } from "./records";
import type { BugReport } from "./resources/bug-reports";
import { type StateName, states } from "./states";
import type { HostState, Intervention, LoggedRequest, Traffic } from "./traffic";

/**
 * What a developer or a test can do to the service behind the client's back. People are named by id, login or
 * nickname; requests as "POST /messages/", "*" standing for one piece of a path or for any method.
 */
export function createSideDoor(service: Service, traffic: Traffic, restart: () => void) {
  const accountOf = (name: string): Account => {
    const accounts = accountsOf(service);
    const found =
      accounts.get(name) ??
      accounts.find(({ login, profile }) => isSameName(login, name) || isSameName(profile.username, name));
    return found ?? refuse(404, `No account "${name}"`);
  };
  const idOf = (name: string): string => accountOf(name).id;
  const initialSettings = { ...service.settings };

  return {
    /** Changes what happens to coming requests: delay, refuse, cut, hold. */
    plan: (request: string, intervention: Intervention): void => traffic.plan(request, intervention),
    /** The next such request is carried out, its answer waits for `release`. */
    hold: (request: string, part: "answer" | "request" = "answer"): void =>
      traffic.plan(request, { hold: part }),
    /** Resolves when such a request is being held. */
    whenHeld: (request: string): Promise<void> => traffic.whenHeld(request),
    /** Lets go what is held, and drops what was planned, for this request or for all. */
    release: (request?: string): void => traffic.release(request),
    /** Answers the next such request with a refusal; nothing is stored. */
    fail: (request: string, status: number, body: unknown = {}, times = 1): void =>
      traffic.plan(request, { status, body, times }),
    delay: (request: string, delayMs: number, times = 1): void => traffic.plan(request, { delayMs, times }),
    /** One of the five ports (0 to 2 mirrors, 3 primary, 4 backup): dead, slow, or answering 403 to everything. */
    host: (host: number, state: Partial<HostState>): void => {
      Object.assign(traffic.hosts[host] ?? {}, state);
      if (state.dead) traffic.cutHost(host);
    },
    requests: (request?: string): LoggedRequest[] => traffic.find(request),
    forgetRequests: (): void => {
      traffic.requests.length = 0;
      service.live.received.length = 0;
    },

    /** Sends any frame, as it is, to all sockets of a user. */
    pushFrame: (user: string, frame: Record<string, unknown>): void => service.live.send([idOf(user)], frame),
    frames: (user?: string): ReceivedFrame[] => {
      const id = user && idOf(user);
      return service.live.received.filter((received) => !id || received.user === id);
    },
    sockets: (user: string): ConnectionView[] => service.live.connections(idOf(user)),
    cutSockets: (user?: string): void => service.live.cut(user && idOf(user)),
    /** Keeps them open but silent, both ways; frames of that time are lost. */
    freezeSockets: (user?: string, frozen = true): void => service.live.freeze(user && idOf(user), frozen),
    refuseSockets: (user?: string, refused = true): void => {
      const id = user ? idOf(user) : "*";
      if (refused) service.live.refused.add(id);
      else service.live.refused.delete(id);
    },
    /** What the pages of broadcasts have sent since they showed their key. */
    obsFrames: (user?: string): PageFrame[] => {
      const id = user && idOf(user);
      return service.obsPages.received.filter((received) => !id || received.user === id);
    },
    cutObsPages: (user?: string): void => service.obsPages.cut(user && idOf(user)),

    /** A new account, without the sign-up page. */
    addAccount: async (account: NewAccount): Promise<ProfileRecord> =>
      (await createAccount(service, account)).profile,
    /** Opens a session without a password, for `access_token` and `refresh_token` of a page. */
    signIn: (user: string, device?: Partial<DeviceInfo>): TokenPair =>
      service.sessions.open(idOf(user), device),
    /** Ends the session of a device, as another device of the user would. */
    endSession: (user: string, device: string): void => {
      const session = service.sessions.ofDevice(idOf(user), device) ?? refuse(404, `No device "${device}"`);
      service.sessions.end(session);
      service.live.tellRevoked(session.user, { device_id: device });
      service.live.closeSessions(new Set([session.id]));
    },
    /** Lays fields over a profile, server-owned ones too, and takes the named ones out of the record. */
    setProfile: (user: string, fields: Partial<ProfileRecord>, without: string[] = []): ProfileRecord => {
      const account = accountOf(user);
      changeOwn(service, account, fields);
      const profile = { ...accountOf(account.id).profile } as Record<string, unknown>;
      for (const key of without) delete profile[key];
      accountsOf(service).patch(account.id, { profile: profile as unknown as ProfileRecord });
      return accountOf(account.id).profile;
    },
    /** The newest code that went to an address. */
    lastCode: (address: string): string | null => service.mail.lastCode(address),
    lastBugReport: (): BugReport | null =>
      service.store.collection<BugReport>("bug-reports").all().at(-1) ?? null,

    /** Lets every address of a medium that was handed out so far run out; new ones work. */
    expireMedia: (): void => service.files.expireSigned(),
    /** Records come without signed addresses. */
    omitSigned: (isOmitted = true): void => {
      service.files.omitsSigned = isOmitted;
    },

    settings: (changes: Partial<Settings> = {}): Settings => Object.assign(service.settings, changes),
    /** Forgets everything, faults and settings included, and fills in a named state. */
    reset: async (state: StateName = "empty"): Promise<void> => {
      const fill = Object.hasOwn(states, state) ? states[state] : refuse(404, `No state "${state}"`);
      restart();
      Object.assign(service.settings, initialSettings);
      service.files.omitsSigned = false;
      await fill(service);
    },
  };
}

export type SideDoor = ReturnType<typeof createSideDoor>;
