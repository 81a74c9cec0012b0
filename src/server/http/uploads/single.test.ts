/*
 * Runs form uploads with progress against a scripted network and checks which origins get the
 * form, in what order, and how the upload ends. Each test passes a function that picks an answer
 * by host and request; the loader wires it to a freshly loaded transport and hands back the
 * recorded progress and hosts. Storage and fake timers are set up before each test, so minutes of
 * silence pass by advancing the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  type Answer,
  fakeStorage,
  loadTransport,
  makeToken,
  Network,
  type SentRequest,
} from "../testing/network";

const FILE = { file_url: "s3://a/b.png" };

beforeEach(() => {
  vi.useFakeTimers();
  fakeStorage({ access_token: makeToken(1800), refresh_token: "refresh" });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const hostOf = (address: string) => new URL(address).hostname.split(".")[0]!;

async function load(answer: (host: string, request: SentRequest) => Answer) {
  const network = new Network((request) => answer(hostOf(request.origin), request));
  const http = await loadTransport();
  const progress: number[] = [];
  const form = new FormData();
  form.append("file", new File(["content"], "b.png"));
  // The base is read at each call, so a second upload in one test starts from the origin that the
  // first one left in use.
  const upload = (signal?: AbortSignal) =>
    http.uploadWithProgress(`${http.apiBase()}/upload/`, form, (percent) => progress.push(percent), signal);
  // Only log lines that match "upload" count, which leaves out health checks and token renewals; a
  // repeat to the same host appears again.
  const hosts = () => network.log(/upload/).map((line) => line.split(" ")[1]);
  return { ...http, network, progress, upload, hosts };
}

test("a file goes up with its progress", async () => {
  const { upload, progress } = await load(() => ({ json: FILE }));
  expect(await upload()).toEqual(FILE);
  expect(progress).toEqual([50, 100]);
});

// A first 413 from a mirror jumps to the primary host, skipping cdn2 and cdn3, while a 5xx or a
// cut moves on to the next origin in order. A second 413 or a 400 ends the upload.
test.each<{ answers: Record<string, Answer>; hosts: string[]; fails?: object; origin: string }>([
  { answers: { cdn1: { status: 413 } }, hosts: ["cdn1", "api1"], origin: "api1" },
  { answers: { cdn1: { status: 502 }, cdn2: "cut" }, hosts: ["cdn1", "cdn2", "cdn3"], origin: "cdn3" },
  {
    answers: { cdn1: { status: 413 }, api1: { status: 413 } },
    hosts: ["cdn1", "api1"],
    fails: { message: "Файл слишком большой для сервера", status: 413 },
    origin: "cdn1",
  },
  {
    answers: { cdn1: { status: 400, json: { error: "Не картинка" } } },
    hosts: ["cdn1"],
    fails: { message: "Не картинка", status: 400 },
    origin: "cdn1",
  },
  {
    answers: Object.fromEntries(
      ["cdn1", "cdn2", "cdn3", "api1", "api2"].map((host) => [host, { status: 500 }]),
    ),
    hosts: ["cdn1", "cdn2", "cdn3", "api1", "api2"],
    fails: { message: "Загрузка не удалась (500)", status: 500 },
    origin: "cdn1",
  },
  {
    answers: Object.fromEntries(["cdn1", "cdn2", "cdn3", "api1", "api2"].map((host) => [host, "cut"])),
    hosts: ["cdn1", "cdn2", "cdn3", "api1", "api2"],
    fails: { message: "Сеть оборвала загрузку", status: 0 },
    origin: "cdn1",
  },
])(
  "answers $answers: tried at $hosts, the origin is then $origin",
  async ({ answers, hosts, fails, origin }) => {
    const http = await load((host) => answers[host] ?? { json: FILE });
    const upload = http.upload();
    await (fails ? expect(upload).rejects.toMatchObject(fails) : expect(upload).resolves.toEqual(FILE));
    expect(http.hosts()).toEqual(hosts);
    // Each move to another origin reports 0 once, so three hosts tried mean two zeros.
    expect(http.progress.filter((percent) => percent === 0)).toHaveLength(hosts.length - 1);
    // The origin switches only after a success, so a failed upload leaves cdn1 in use.
    expect(hostOf(http.apiBase())).toBe(origin);
  },
);

test("a file that gets stuck on its way to a living mirror goes to the primary host, and says so in the end", async () => {
  const { upload, hosts } = await load((_, { path }) => (path === "/health" ? {} : "silence"));
  const outcome = upload().catch((error) => error);
  // Two silences of 60 seconds: the first 408 leads from cdn1 to api1, the second is final because
  // only a first 408 is sent elsewhere.
  await vi.advanceTimersByTimeAsync(120_000);
  expect(await outcome).toMatchObject({ message: "Загрузка не уложилась во время", status: 408 });
  expect(hosts()).toEqual(["cdn1", "api1"]);
});

test("a silent origin is left after a minute, one that only works on the file is not", async () => {
  const { upload, hosts } = await load((host, { path }) => {
    if (path === "/health") return host === "cdn1" ? "silence" : {};
    return host === "cdn3" ? { json: FILE } : host === "cdn2" ? "working" : "silence";
  });
  void upload();
  // The 3 seconds on top of the minute let the unanswered health check of cdn1 fail, which counts
  // as a cut and leads to cdn2.
  await vi.advanceTimersByTimeAsync(60_000 + 3000);
  expect(hosts()).toEqual(["cdn1", "cdn2"]);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(hosts()).toEqual(["cdn1", "cdn2"]);
});

test("a token that ends on the way is renewed once; a second refusal counts", async () => {
  const accepted = ["new"];
  const { upload, hosts } = await load((_, { path, headers }) => {
    if (path === "/api/token/refresh/") return { json: { access: "new" } };
    return accepted.some((token) => headers.get("Authorization") === `Bearer ${token}`)
      ? { json: FILE }
      : { status: 401, json: { detail: "expired" } };
  });
  expect(await upload()).toEqual(FILE);
  accepted.pop();
  await expect(upload()).rejects.toMatchObject({ status: 401 });
  // Two requests per upload: one refused with 401 and one repeat after the renewal. The last 401
  // isn't tried on another origin.
  expect(hosts()).toHaveLength(4);
});

test("a cancelled upload ends at once and goes nowhere else", async () => {
  const { upload, hosts, isUploadCancelled } = await load(() => "silence");
  const cancel = new AbortController();
  const outcome = upload(cancel.signal).catch((error) => error);
  // Lets the request leave first; an abort before that would end the upload with no host asked.
  await vi.advanceTimersByTimeAsync(10);
  cancel.abort();
  const error = await outcome;
  expect(error.message).toBe("Загрузка отменена");
  expect(isUploadCancelled(error)).toBe(true);
  // The signal has already fired, so this call fails before it sends anything and the host list
  // stays at one.
  expect(await upload(cancel.signal).catch(isUploadCancelled)).toBe(true);
  expect(hosts()).toEqual(["cdn1"]);
});
