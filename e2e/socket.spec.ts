import { expect, type Person, type RunningService, setVisible, test } from "./fixtures";

// Chromium and the client both report a connection that fails.
test.beforeEach(({ expectedErrors }) => {
  expectedErrors.push(/WebSocket/);
});

/** What came in and out of the one socket, by a number in each frame. */
class Line {
  #sent = 0;

  constructor(
    readonly service: RunningService,
    readonly person: Person,
  ) {}

  get page() {
    return this.person.page;
  }

  /** Connects. From now on the page's time stands still unless the test moves it. */
  static async open(service: RunningService, person: Person): Promise<Line> {
    const line = new Line(service, person);
    await line.page.clock.install();
    await line.page.clock.pauseAt(Date.now() + 60_000);
    await line.page.evaluate((id) => {
      globalThis.heard = [];
      lib.socket.subscribeSocket(({ n }) => heard.push(n));
      lib.socket.connectUserSocket(id);
    }, person.id);
    await expect.poll(line.isConnected).toBe(true);
    return line;
  }

  isConnected = () => this.page.evaluate(() => lib.socket.getUserSocket()?.isConnected());

  /** Lets the page's time pass, in steps that leave the network some of the real one. */
  async reconnects(): Promise<void> {
    const look = async () => {
      await this.page.clock.fastForward(500);
      return this.isConnected();
    };
    await expect.poll(look, { intervals: [50] }).toBe(true);
  }

  /** Sends frames of a kind that must not get lost; gives their numbers. */
  async send(count: number): Promise<number[]> {
    const numbers = Array.from({ length: count }, () => ++this.#sent);
    await this.page.evaluate((all) => {
      for (const n of all) lib.socket.getUserSocket()?.send({ type: "call_signal", n });
    }, numbers);
    return numbers;
  }

  received = () =>
    this.service
      .frames(this.person.login)
      .filter(({ frame }) => frame.type === "call_signal")
      .map(({ frame }) => frame.n);

  /** All frames came, in order and once, and what the service says is heard once: there is one connection. */
  async isWhole(numbers: number[]): Promise<void> {
    await expect.poll(this.received).toEqual(numbers);
    await expect.poll(() => this.service.sockets(this.person.login).length).toBe(1);
    this.service.pushFrame(this.person.login, { type: "notification", n: numbers.length });
    await expect.poll(() => this.page.evaluate(() => heard)).toEqual([numbers.length]);
    await this.page.evaluate(() => heard.splice(0));
  }
}

declare global {
  var heard: unknown[];
}

test("after a cut the frames of that time arrive, once", async ({ service, openLab }) => {
  const line = await Line.open(service, await openLab("anna"));
  const numbers = await line.send(2);
  await line.isWhole(numbers);

  for (let round = 0; round < 3; round++) {
    service.cutSockets("anna");
    await expect.poll(line.isConnected).toBe(false);
    numbers.push(...(await line.send(3)));
    await line.reconnects();
    await line.isWhole(numbers);
  }
});

test("a connection that only looks open is replaced", async ({ service, openLab }) => {
  const line = await Line.open(service, await openLab("anna"));
  service.freezeSockets("anna");
  service.refuseSockets("anna");
  await line.page.clock.fastForward(30_000); // the next ping
  await line.page.clock.fastForward(10_000); // no answer
  await expect.poll(line.isConnected).toBe(false);
  const numbers = await line.send(3);
  service.refuseSockets("anna", false);
  await line.reconnects();
  await line.isWhole(numbers);
});

test("when its host dies the other one takes over", async ({ service, openLab }) => {
  const anna = await openLab("anna");
  const addresses: string[] = [];
  anna.page.on("websocket", (socket) => addresses.push(new URL(socket.url()).origin));
  const line = await Line.open(service, anna);

  service.host(3, { dead: true });
  await expect.poll(line.isConnected).toBe(false);
  const numbers = await line.send(3);
  await line.reconnects();
  await line.isWhole(numbers);
  const [primary, backup] = service.origins.slice(3).map((origin) => origin.replace("http", "ws"));
  expect(addresses).toEqual([primary, primary, backup]);
});

test("a device that wakes connects at once, and calls of yesterday stay unsent", async ({
  service,
  openLab,
}) => {
  const line = await Line.open(service, await openLab("anna"));
  service.cutSockets("anna");
  await expect.poll(line.isConnected).toBe(false);
  await line.send(2);
  await setVisible(line.page, false);
  // asleep: the clock goes on, no timer ends
  await line.page.clock.setSystemTime(Date.now() + 8 * 3_600_000);
  await setVisible(line.page, true);
  await expect.poll(line.isConnected).toBe(true);
  await line.isWhole(await line.send(1));
});
