/**
 * What every flow stands on: a service and the built client of the worker's own, and people who open pages.
 * `service` begins each test in a named state. Two people are two browser contexts; another page in
 * `person.page.context()` is another tab.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import {
  type BrowserContext,
  type BrowserContextOptions,
  expect,
  type Locator,
  type Page,
  test as playwright,
} from "@playwright/test";
import { type RunningService, startService } from "../service/index";
import type { StateName } from "../service/states";
import { startWebHost, type WebHost } from "../service/web-host";
import { LAB_FOLDER } from "./lab/build";

export { expect, type RunningService };

export interface Person {
  id: string;
  login: string;
  device: string;
  page: Page;
}

interface Flows {
  /** How the service is filled when the test begins. */
  state: StateName;
  /** A test adds here what its pages may write as errors; anything else fails it. */
  expectedErrors: RegExp[];

  service: RunningService;
  /** Opens the client in a browser that nobody has used. */
  visit: (path?: string) => Promise<Page>;
  /** Opens the client for somebody who is signed in; the same person may have several devices. */
  open: (login: string, path?: string, device?: string) => Promise<Person>;
  /** The same on a phone's screen, which is narrow and touched. */
  openPhone: (login: string, path?: string) => Promise<Person>;
  /** The same inside a phone app, whose host `play` makes up in the page. */
  openApp: (login: string, play: () => void) => Promise<Person>;
  /** Opens a page with the client's services only, as `lib`: see `lab/main.ts`. */
  openLab: (login: string, device?: string) => Promise<Person>;

  /** Opens any page, in a browser context of its own that has this in its local storage. */
  openPage: (
    address: string,
    storage?: Record<string, string>,
    screen?: BrowserContextOptions,
    /** Runs before the page's own scripts. */
    prepare?: () => void,
  ) => Promise<Page>;
}

/** A view that was on its way when somebody deleted the post: the client can't know, and doesn't mind. */
const LATE_VIEW = /status of 404 .*\/posts\/[\w-]+\/view\/\)$/;
/** The chats look for a newer app a moment after they are there, in flows without a network as well. */
const NO_VERSION_FILE = /\/apk\/version\.json/;

const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
};

interface Hosts {
  /** The service in whatever state the last test left it. */
  running: RunningService;
  client: WebHost;
  lab: WebHost;
}

export const test = playwright.extend<Flows, Hosts>({
  state: ["people", { option: true }],
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads what a fixture needs from its pattern
  expectedErrors: ({}, use) => use([]),

  running: [
    // biome-ignore lint/correctness/noEmptyPattern: as above
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), "ovk-flows-"));
      const service = await startService({ folder, print: () => {}, settings: { passwordCost: 16 } });
      await use(service);
      await service.close();
      rmSync(folder, { recursive: true, force: true });
    },
    { scope: "worker" },
  ],
  client: [({ running }, use) => withHost("dist", running, use), { scope: "worker" }],
  lab: [({ running }, use) => withHost(LAB_FOLDER, running, use), { scope: "worker" }],

  service: async ({ running, state }, use) => {
    await running.reset(state);
    await use(running);
  },

  openPage: async ({ browser, expectedErrors }, use) => {
    const contexts: BrowserContext[] = [];
    const errors: string[] = [];
    const note = (text: string) => {
      if (![LATE_VIEW, NO_VERSION_FILE, ...expectedErrors].some((expected) => expected.test(text)))
        errors.push(text);
    };
    await use(async (address, storage = {}, screen = {}, prepare) => {
      const context = await browser.newContext(screen);
      contexts.push(context);
      context.on("weberror", (error) => note(error.error().stack ?? error.error().message));
      context.on("console", (message) => {
        if (message.type() === "error") note(`${message.text()} (${message.location().url})`);
      });
      const page = await context.newPage();
      if (prepare) await page.addInitScript(prepare);
      const filling = await page.addInitScript((entries) => {
        for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value);
      }, storage);
      await page.goto(address, { waitUntil: "commit" });
      await filling.dispose(); // a page that signs out and loads anew must find what it left
      await page.waitForLoadState();
      return page;
    });
    await Promise.all(contexts.map((context) => context.close()));
    expect(errors, "errors on the pages").toEqual([]);
  },

  visit: async ({ service: _, client, openPage }, use) => {
    await use((path = "/") => openPage(client.origin + path, { "velk:lang": "ru" }));
  },
  open: async ({ service, client, openPage }, use) => {
    await use((login, path = "/chat", device) =>
      signIn(service, login, device, (storage) => openPage(client.origin + path, storage)),
    );
  },
  openPhone: async ({ service, client, openPage }, use) => {
    await use((login, path = "/chat") =>
      signIn(service, login, `${login}-phone`, (storage) => openPage(client.origin + path, storage, PHONE)),
    );
  },
  openApp: async ({ service, client, openPage }, use) => {
    await use((login, play) =>
      signIn(
        service,
        login,
        `${login}-app`,
        (storage) => openPage(`${client.origin}/chat`, storage, PHONE, play),
        "android",
      ),
    );
  },
  openLab: async ({ service, lab, openPage }, use) => {
    await use((login, device) => signIn(service, login, device, (storage) => openPage(lab.origin, storage)));
  },
});

async function withHost(
  folder: string,
  { origins }: RunningService,
  use: (host: WebHost) => Promise<void>,
): Promise<void> {
  const host = await startWebHost({
    folder,
    config: {
      apiOrigins: origins,
      contactEmail: "hello@ovk.invalid",
      dataControllerName: { ru: "Алексей Образцов", latin: "Aleksei Obraztsov" },
    },
  });
  await use(host);
  await host.close();
}

/** What the storage of a signed-in page holds. */
export function storageOf(
  service: RunningService,
  login: string,
  device = `${login}-browser`,
  platform: "web" | "android" = "web",
): Record<string, string> {
  const tokens = service.signIn(login, { device_id: device, device_name: device, platform });
  return {
    access_token: tokens.access,
    refresh_token: tokens.refresh,
    "velk:device-id": device,
    "velk:onboarded": "1",
    "velk:email-prompt-shown": "1", // it would come in the middle of a flow
    "velk:lang": "ru",
  };
}

async function signIn(
  service: RunningService,
  login: string,
  device = `${login}-browser`,
  openPage: (storage: Record<string, string>) => Promise<Page>,
  platform?: "web" | "android",
): Promise<Person> {
  const { id } = service.setProfile(login, {}); // changes nothing, gives the profile
  return { id, login, device, page: await openPage(storageOf(service, login, device, platform)) };
}

/** The rows of the chat list, in their order. */
export const rowsOf = ({ page }: Person) => page.locator('li:has([id^="chat-row-"])');

export const rowOf = (person: Person, name: string) =>
  rowsOf(person).filter({ has: person.page.getByText(name, { exact: true }) });

export async function openChat(person: Person, name: string): Promise<void> {
  const row = rowOf(person, name);
  // the list draws only what lies near the view, and lets go of other rows at any moment
  const show = (rows: Element[]) => {
    const last = rows.findLast(({ isConnected }) => isConnected);
    last?.scrollIntoView({ block: "nearest" });
    return last !== undefined;
  };
  const scrollOn = async () => {
    const isDrawn = await row.evaluateAll(show);
    if (!isDrawn) await rowsOf(person).evaluateAll(show);
    return isDrawn;
  };
  // often: a chat far down takes many steps
  await expect.poll(scrollOn, { intervals: [50] }).toBe(true);
  await row.getByRole("button").click();
}

export const composerOf = ({ page }: Person) => page.getByRole("textbox", { name: "Сообщение" });

export async function write(person: Person, text: string): Promise<void> {
  await composerOf(person).fill(text);
  // on a phone Enter begins a new line
  await person.page.getByRole("button", { name: "Отправить" }).click();
}

/**
 * What this browser keeps for the next start: of all chats or feeds, the chats included that it read ahead, and of what
 * is still to be sent.
 */
export const readCache = (page: Page, store: "messages" | "posts" | "letters") =>
  page.evaluate(
    (name) =>
      new Promise<string>((resolve) => {
        const opening = indexedDB.open(name === "letters" ? "velk-letters" : "velk-cache");
        opening.onsuccess = () => {
          const reading = opening.result.transaction(name).objectStore(name).getAll();
          reading.onsuccess = () => resolve(JSON.stringify(reading.result));
          opening.result.close();
        };
      }),
    store,
  );

/** A place once nothing moves it any more: a wheel runs out slowly, and slower on a busy machine. */
export async function settled(measure: () => Promise<number>): Promise<number> {
  let place = Number.NaN;
  const isStill = async () => {
    const before = place;
    place = await measure();
    return place === before;
  };
  await expect.poll(isStill, { intervals: [300] }).toBe(true);
  return place;
}

/** How much of the screen's top and bottom bars cover. */
const BAR_PX = 110;

/** Turns the wheel until a message can be seen: what scrolls by itself is put back by the chat. */
export async function scrollTo(message: Locator): Promise<void> {
  const page = message.page();
  const screen = page.viewportSize()!;
  await page.mouse.move(screen.width * 0.7, screen.height / 2);
  const farthest = screen.height / 2 - BAR_PX;
  const fromMiddle = async () => {
    const { y, height } = (await message.boundingBox())!;
    const distance = y + height / 2 - screen.height / 2;
    if (Math.abs(distance) > farthest) await page.mouse.wheel(0, distance);
    return Math.abs(distance);
  };
  await expect.poll(fromMiddle).toBeLessThanOrEqual(farthest);
}

export async function signOut(page: Page): Promise<void> {
  await page.getByRole("link", { name: "Настройки" }).click();
  await page.getByRole("button", { name: "Выйти" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Выйти" }).click();
  await expect(page).toHaveURL(/\/auth$/);
}

/** Takes the page off the screen or brings it back: browsers under test never hide one by themselves. */
export function setVisible(page: Page, isVisible: boolean): Promise<void> {
  return page.evaluate(
    (state) => {
      Object.defineProperty(document, "visibilityState", { value: state, configurable: true });
      document.dispatchEvent(new Event("visibilitychange"));
    },
    isVisible ? "visible" : "hidden",
  );
}
