import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "@playwright/test";
import { testBrowser } from "../../scripts/chromium.mjs";
import { type RunningService, startService } from "../../service/index";
import { startWebHost } from "../../service/web-host";
import { FAKE_DEVICES, watchDevices } from "../devices";
import { playPhoneHost } from "../phone-host";
import type { Key, Phase } from "./calling";
import { createRandom } from "./troubles";

const NAMES = ["anna", "boris", "mina"] as const;
/** She calls from a phone app. */
const ON_PHONE = "mina";
/** Side by side, each of three people with a service of their own: most of the time they wait. */
const TABLES = 3;
const MOST_ACTS = 8;
const LONGEST_PAUSE_MS = 700;
/** A broken link is given up after 23 s, one that never comes after 30 s. */
const SETTLE_MS = 60_000;
const LONG_MS = 20_000;
/** As on the screen. */
const KEYS: Record<Phase, readonly Key[]> = {
  free: ["call"],
  ringing: ["accept", "accept", "accept", "decline"],
  waiting: ["mute", "hang up"],
  talking: ["add", "add", "camera", "screen", "mute", "hang up"],
};

export interface CallsOutcome {
  /** In how many calls somebody heard somebody else. */
  talks: number;
  stuck: string[];
  /** Microphones, cameras and screens. */
  open: string[];
  ringing: string[];
  errors: string[];
}

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

async function introduce(service: RunningService) {
  const people = NAMES.map((name) => {
    const platform = name === ON_PHONE ? "android" : "web";
    const { access, refresh } = service.signIn(name, { device_id: name, device_name: name, platform });
    const storage = {
      access_token: access,
      refresh_token: refresh,
      "velk:device-id": name,
      "velk:lang": "ru",
    };
    return { name, id: service.setProfile(name, {}).id, access, storage };
  });
  const open = async (from: number, participants: string[], fields = {}) => {
    const reply = await fetch(`${service.origins[0]}/api/chats/`, {
      method: "POST",
      headers: { Authorization: `Bearer ${people[from]!.access}`, "Content-Type": "application/json" },
      body: JSON.stringify({ participants, ...fields }),
    });
    if (!reply.ok) throw new Error(`No chat: ${reply.status} ${await reply.text()}`);
    return ((await reply.json()) as { id: string }).id;
  };
  const [anna, boris, mina] = people.map(({ id }) => id) as [string, string, string];
  const pairs = [await open(0, [boris]), await open(1, [mina]), await open(2, [anna])];
  const group = await open(0, [boris, mina], { is_group: true, name: "Все" });
  /** Whom each can call: both others, and all. */
  const chatsOf = [0, 1, 2].map((at) => [pairs[at]!, pairs[(at + 2) % 3]!, group]);
  return people.map((person, at) => ({ ...person, chats: chatsOf[at]! }));
}
type Known = Awaited<ReturnType<typeof introduce>>[number];

class Caller {
  private constructor(
    readonly known: Known,
    private readonly page: Page,
    private readonly address: string,
  ) {}

  static async open(browser: Browser, address: string, known: Known, errors: string[]): Promise<Caller> {
    const context = await browser.newContext();
    await context.addInitScript(watchDevices);
    if (known.name === ON_PHONE) await context.addInitScript(playPhoneHost);
    const page = await context.newPage();
    page.on("pageerror", (error) => errors.push(`${known.name}: ${error.stack ?? error.message}`));
    await page.goto(address);
    await page.evaluate((entries) => void Object.assign(localStorage, entries), known.storage);
    const caller = new Caller(known, page, address);
    await caller.reload();
    return caller;
  }

  async reload(): Promise<void> {
    await this.page.goto(this.address);
    await this.page.evaluate(async (chats) => {
      const calling = await lib.loadCalling();
      calling.hurry();
      globalThis.phone = calling.takeCalls(chats);
    }, this.known.chats);
    await this.page.waitForFunction(() => phone.isReady());
  }

  phase = (): Promise<Phase> => this.page.evaluate(() => phone.phase());
  isCallingGroup = (): Promise<boolean> => this.page.evaluate(() => phone.isCallingGroup());
  openTracks = (): Promise<number> => this.page.evaluate(() => openTracks());
  tell = (): Promise<string> => this.page.evaluate(() => phone.tell());
  press = (key: Key, about = ""): Promise<void> =>
    this.page.evaluate(([pressed, of]) => phone.press(pressed, of), [key, about] as const);
}

/**
 * Three people who call each other with no plan, until one call is over; `log` keeps what they did. Gives whether
 * anybody talked.
 */
async function haveCall(
  callers: readonly Caller[],
  service: RunningService,
  random: () => number,
  log: (line: string) => void,
): Promise<boolean> {
  let hasTalked = false;
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  const act = async (caller: Caller, key: Key) => {
    const others = callers.filter((other) => other !== caller);
    log(`${caller.known.name} ${key}`);
    await caller.press(key, key === "call" ? pick(caller.known.chats) : pick(others).known.id);
  };
  const callFrames = { lateMs: pick([0, 0, 40, 200]), twice: random() < 0.3 };
  service.settings({ callFrames });
  log(JSON.stringify(callFrames));
  await act(pick(callers), "call");
  for (let count = 2 + Math.floor(random() * MOST_ACTS); count > 0; count--) {
    await pause(random() * LONGEST_PAUSE_MS);
    // people whose phone rings act first: otherwise hardly any call would be answered
    const phases = await Promise.all(callers.map((caller) => caller.phase()));
    hasTalked ||= phases.includes("talking");
    const called = callers.filter((_, at) => phases[at] === "ringing");
    const caller = pick(called.length > 0 && random() < 0.6 ? called : callers);
    if (phases.some((phase) => phase !== "free")) log(phases.join(", "));
    const trouble = random();
    if (trouble < 0.05) {
      log(`${caller.known.name} reloads`);
      await caller.reload();
    } else if (trouble < 0.15) {
      log(`${caller.known.name} loses the socket`);
      service.cutSockets(caller.known.name);
    } else await act(caller, pick(KEYS[phases[callers.indexOf(caller)]!]));
  }
  return hasTalked;
}

/**
 * All but one hang up: the call of the last one has to end by itself, and so has every ring. Gives whatever still goes
 * on a while later.
 */
async function partWays(callers: readonly Caller[], log: (line: string) => void) {
  const deadline = Date.now() + SETTLE_MS;
  for (;;) {
    const views = await Promise.all(
      callers.map(async (caller) => ({
        caller,
        phase: await caller.phase(),
        tracks: await caller.openTracks(),
      })),
    );
    const left = views.filter(({ phase, tracks }) => phase !== "free" || tracks > 0);
    if (left.length === 0 || Date.now() > deadline) return left;
    const inCalls = left.filter(({ phase }) => phase === "waiting" || phase === "talking");
    for (const [at, { caller }] of inCalls.entries()) {
      // a group's call that nobody answers ends only when its caller hangs up
      if (at === 0 && !(await caller.isCallingGroup())) continue;
      log(`${caller.known.name} hangs up`);
      await caller.press("hang up");
    }
    await pause(100);
  }
}

/** Lets people call each other, three by three, while sockets break and frames come late or twice. */
export async function soakCalls(count: number, seed: number, labFolder: string): Promise<CallsOutcome> {
  const outcomes = await Promise.all(
    Array.from({ length: TABLES }, (_, at) => {
      const share = Math.floor((count + at) / TABLES);
      return soakThree(share, seed * TABLES + at, labFolder);
    }),
  );
  return {
    talks: outcomes.reduce((sum, { talks }) => sum + talks, 0),
    stuck: outcomes.flatMap(({ stuck }) => stuck),
    open: outcomes.flatMap(({ open }) => open),
    ringing: outcomes.flatMap(({ ringing }) => ringing),
    errors: outcomes.flatMap(({ errors }) => errors),
  };
}

async function soakThree(count: number, seed: number, labFolder: string): Promise<CallsOutcome> {
  const random = createRandom(seed);
  const folder = mkdtempSync(join(tmpdir(), "ovk-soak-calls-"));
  const settings = { passwordCost: 16, callRingMs: 4000, callGoneMs: 1500 };
  const service = await startService({ folder, state: "people", print: () => {}, settings });
  const host = await startWebHost({ folder: labFolder, config: { apiOrigins: service.origins } });
  const browser = await chromium.launch(testBrowser(FAKE_DEVICES));
  const outcome: CallsOutcome = { talks: 0, stuck: [], open: [], ringing: [], errors: [] };
  try {
    const people = await introduce(service);
    const callers = await Promise.all(
      people.map((known) => Caller.open(browser, host.origin, known, outcome.errors)),
    );
    for (let number = 1; number <= count; number++) {
      const story: string[] = [];
      const startedAt = Date.now();
      const log = (line: string) => void story.push(`${Date.now() - startedAt} ms ${line}`);
      if (await haveCall(callers, service, random, log)) outcome.talks += 1;
      const left = await partWays(
        [...callers].sort(() => random() - 0.5),
        log,
      );
      // a call that lasts this long was only ended by a timeout
      if (Date.now() - startedAt > LONG_MS) {
        console.log(`  call ${number}: ${Date.now() - startedAt} ms\n    ${story.join("\n    ")}`);
      }
      for (const { caller, phase, tracks } of left) {
        const view = `${await caller.tell()}, ${tracks} tracks`;
        const name = `call ${number}, ${caller.known.name}: ${view}\n    ${story.join("\n    ")}`;
        console.log(`  ${name}`);
        if (phase === "ringing") outcome.ringing.push(name);
        else if (phase === "free") outcome.open.push(name);
        else outcome.stuck.push(name);
      }
      if (left.length > 0) await Promise.all(callers.map((caller) => caller.reload()));
      if (number % 25 === 0) console.log(`  ${number} calls`);
    }
    return outcome;
  } finally {
    await browser.close();
    await Promise.all([host.close(), service.close()]);
    rmSync(folder, { recursive: true, force: true });
  }
}
