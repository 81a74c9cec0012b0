import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "@playwright/test";
import { testBrowser } from "../../scripts/chromium.mjs";
import { type RunningService, startService } from "../../service/index";
import { startWebHost } from "../../service/web-host";
import { judge, type Outcome } from "./judging";
import { createRandom, noConnection, type Surroundings, troubles, UNSOLVABLE_WITHOUT_ID } from "./troubles";
import type { Task } from "./writing";

const NAMES = ["anna", "boris"] as const;
/** Before the next trouble; several may hold at once. */
const LONGEST_PEACE_MS = 600;
const TELL_EVERY_MS = 15_000;

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** The service of one run; it can stop and come back at the same addresses, with all it had. */
class Server {
  private constructor(
    readonly folder: string,
    private readonly open: (ports?: number[]) => Promise<RunningService>,
    public running: RunningService,
  ) {}

  static async start(ignoresClientId: boolean): Promise<Server> {
    const folder = mkdtempSync(join(tmpdir(), "ovk-soak-"));
    const open = (ports?: number[]) => {
      const settings = { passwordCost: 16, ignoresClientId };
      return startService({ folder, ports, state: "people", print: () => {}, settings });
    };
    return new Server(folder, open, await open());
  }

  async restart(ms: number): Promise<void> {
    const { origins } = this.running;
    await this.running.close();
    await pause(ms);
    this.running = await this.open(origins.map((origin) => Number(new URL(origin).port)));
    if (this.running.origins.join() !== origins.join()) throw new Error("Somebody else has taken the ports");
  }

  async close(): Promise<void> {
    await this.running.close();
    rmSync(this.folder, { recursive: true, force: true });
  }
}

/** Opens a chat between the two, and gives what each page needs in its storage. */
async function introduce({ running }: Server) {
  const people = NAMES.map((name) => {
    const { access, refresh } = running.signIn(name, { device_id: name, device_name: name });
    const storage = {
      access_token: access,
      refresh_token: refresh,
      "velk:device-id": name,
      "velk:lang": "ru",
    };
    return { id: running.setProfile(name, {}).id, storage };
  });
  const reply = await fetch(`${running.origins[0]}/api/chats/`, {
    method: "POST",
    headers: {
      Authorization: `Bearer ${people[0]!.storage.access_token}`,
      "Content-Type": "application/json",
    },
    body: JSON.stringify({ participants: [people[1]!.id] }),
  });
  const { id: chatId } = (await reply.json()) as { id: string };
  return { chatId, storages: people.map(({ storage }) => storage) };
}

/** The page of one of the two, which can be loaded anew at any moment. */
class Writer {
  /** A page that is being loaded can't be asked. */
  #turn: Promise<unknown> = Promise.resolve();

  private constructor(
    private readonly page: Page,
    private readonly address: string,
    private readonly task: Task,
  ) {}

  static async open(browser: Browser, address: string, storage: object, task: Task): Promise<Writer> {
    const context = await browser.newContext();
    const page = await context.newPage();
    await page.goto(address);
    await page.evaluate((entries) => void Object.assign(localStorage, entries), storage);
    const writer = new Writer(page, address, task);
    await writer.reload();
    return writer;
  }

  #inTurn<T>(act: () => Promise<T>): Promise<T> {
    const turn = this.#turn.then(act);
    this.#turn = turn.catch(() => {});
    return turn;
  }

  reload = (): Promise<void> =>
    this.#inTurn(async () => {
      await this.#mayClose();
      await this.page.goto(this.address);
      await this.page.evaluate(async (task) => {
        globalThis.writer = (await lib.loadWriting()).write(task);
      }, this.task);
    });

  /** The person stops writing first. The page may close once its "beforeunload" handlers no longer object. */
  async #mayClose(): Promise<void> {
    await this.page.evaluate(() => globalThis.writer?.rest());
    await this.page.waitForFunction(() =>
      window.dispatchEvent(new Event("beforeunload", { cancelable: true })),
    );
  }

  unplug = (ms: number): Promise<void> =>
    this.#inTurn(async () => {
      await this.page.context().setOffline(true);
      await pause(ms);
      await this.page.context().setOffline(false);
    });

  progress = () => this.#inTurn(() => this.page.evaluate(() => writer.progress()));

  async read() {
    const { name, count } = this.task;
    return { name, written: count, ...(await this.#inTurn(() => this.page.evaluate(() => writer.read()))) };
  }
}

/** One trouble after another until it is over; each kind comes up before any comes again. */
async function makeTrouble(
  around: Surroundings,
  kinds: readonly string[],
  isOver: () => boolean,
): Promise<void> {
  let deck: string[] = [];
  for (let count = 1; !isOver(); count += 1) {
    if (deck.length === 0) deck = [...kinds];
    if (count % 3 === 0) await noConnection(around);
    else {
      const [name] = deck.splice(around.upTo(deck.length) - 1, 1);
      await troubles[name!]!(around);
    }
    await pause(around.upTo(LONGEST_PEACE_MS));
  }
  around.service().release();
}

/** Resolves when all is written and has arrived. */
async function awaitAll(writers: readonly Writer[]): Promise<void> {
  const startedAt = Date.now();
  let toldAt = startedAt;
  for (;;) {
    const states = await Promise.all(writers.map((writer) => writer.progress()));
    if (states.every(({ isDone }) => isDone)) return;
    if (Date.now() - toldAt >= TELL_EVERY_MS) {
      toldAt = Date.now();
      const written = states.reduce((sum, state) => sum + state.written, 0);
      console.log(`  ${written} written after ${Math.round((toldAt - startedAt) / 1000)} s`);
    }
    await pause(250);
  }
}

/** Lets two people write to each other while everything between them fails, and tells what became of their texts. */
export async function soak(
  count: number,
  seed: number,
  labFolder: string,
  { ignoresClientId = false } = {},
): Promise<Outcome> {
  // without `client_id` nobody can recognise a message that arrives after it was given up: so it is given up later
  const patienceMs = ignoresClientId ? 10_000 : 500;
  const random = createRandom(seed);
  const upTo = (most: number) => 1 + Math.floor(random() * most);
  const server = await Server.start(ignoresClientId);
  const host = await startWebHost({ folder: labFolder, config: { apiOrigins: server.running.origins } });
  const browser = await chromium.launch(testBrowser());
  try {
    const { chatId, storages } = await introduce(server);
    const writers = await Promise.all(
      NAMES.map((name, at) => {
        const share = Math.floor((count + 1 - at) / NAMES.length);
        return Writer.open(browser, host.origin, storages[at]!, { chatId, name, count: share, patienceMs });
      }),
    );
    let isOver = false;
    const trouble = makeTrouble(
      {
        service: () => server.running,
        restart: (ms) => server.restart(ms),
        reload: () => writers[upTo(writers.length) - 1]!.reload(),
        unplug: (ms) => writers[upTo(writers.length) - 1]!.unplug(ms),
        upTo,
        pause,
      },
      Object.keys(troubles).filter((kind) => !ignoresClientId || !UNSOLVABLE_WITHOUT_ID.includes(kind)),
      () => isOver,
    );
    await Promise.race([awaitAll(writers), trouble]);
    isOver = true;
    await trouble;
    await awaitAll(writers);
    const views = await Promise.all(writers.map((writer) => writer.read()));
    return judge(views);
  } finally {
    await browser.close();
    await Promise.all([host.close(), server.close()]);
  }
}
