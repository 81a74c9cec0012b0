/** From the first byte to something that can be read. */
import { kB, median, ms, note, wait } from "./figures.mjs";
import { newestChats, openBrowser, rowOf, service, startPage } from "./world.mjs";

const LOADS = 7;

/** Opens the same address in one unused browser after another. @param {string | undefined} login @param {string} selector */
async function timeFirstLoads(login, selector) {
  const loads = [];
  for (let round = 0; round < LOADS; round++) {
    const page = await openBrowser(login);
    loads.push(await page.timeLoad(startPage, selector));
    await page.close();
  }
  return {
    at: median(loads.map(({ at }) => at)),
    bytes: median(loads.map(({ scriptBytes }) => scriptBytes)),
  };
}

export async function measureStart() {
  const signIn = await timeFirstLoads(undefined, "#auth-login");
  const [newest] = await newestChats(1);
  const first = await timeFirstLoads("anna", rowOf(newest));
  note("Page load to the sign-in page", ms(signIn.at));
  note("Scripts until the sign-in page, gzip", kB(signIn.bytes));
  note("Scripts until the chat list can be read, gzip", kB(first.bytes), "200 kB");
  note("First start to a readable chat list", ms(first.at), "300 ms");

  const page = await openBrowser("anna");
  await page.timeLoad(startPage, rowOf(newest));
  await wait(5000); // the list goes into the cache when the page has time
  for (const host of service.origins.keys()) service.host(host, { delayMs: 20_000 });
  const times = [];
  for (let round = 0; round < LOADS; round++) times.push((await page.timeLoad(startPage, rowOf(newest))).at);
  for (const host of service.origins.keys()) service.host(host, { delayMs: 0 });
  await page.close();
  note("Warm start to a readable chat list, before the network", ms(median(times)), "150 ms");
}
