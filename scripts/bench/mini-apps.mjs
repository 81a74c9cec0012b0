/** A bot's app: what the client adds to its opening, and what it costs in its bubble. */
import { median, ms, note, wait } from "./figures.mjs";
import { client, openBrowser, refill, service } from "./world.mjs";

const OPENINGS = 5;
const IDLE_SECONDS = 20;

/** From the tap on the app's row until its page stands uncovered; then it is closed again. */
const timeApp = async () => {
  const row = [...document.querySelectorAll("main button")].find(({ textContent }) =>
    textContent.startsWith("Мой сад"),
  );
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const begin = performance.now();
  row.click();
  // The app counts as open when the iframe is the only child left in its parent, so anything lying
  // beside it as a cover must be gone first.
  const isOpen = () => {
    const place = document.querySelector("iframe")?.parentElement;
    return place && place.children.length === 1;
  };
  while (!isOpen()) await frame();
  return performance.now() - begin;
};
const press = (/** @type {string} */ label) =>
  void document.querySelector(`section[role=dialog] button[aria-label="${label}"]`).click();

export async function measureMiniApps() {
  await refill("sample");
  service.settings({ webHost: client.origin });
  const { id, webapp_url: address } = service.setProfile("ovk-garden", {});
  const page = await openBrowser("anna");
  // Stored before the apps page is loaded, so the entry is there when that page's scripts start.
  await page.run((key) => void localStorage.setItem(key, "1"), `velk:webapp-ok:${id}`);
  await page.timeLoad(`${client.origin}/profile/apps`, "main ul, main button");
  await wait(2000);
  const [inClient, alone] = [[], []];
  // Six rounds run and five are kept.
  for (let round = 0; round <= OPENINGS; round++) {
    const time = await page.run(timeApp);
    if (round > 0) inClient.push(time); // the first brings the code
    await page.run(press, "Закрыть");
    await wait(500);
  }
  // Opened once more and then put into its bubble instead of closed, so that the app stays alive
  // while the idle time is measured.
  await page.run(timeApp);
  await page.run(press, "Свернуть");
  await wait(3000);
  const before = await page.readMetrics();
  await wait(IDLE_SECONDS * 1000);
  const after = await page.readMetrics();
  await page.close();

  const other = await openBrowser(undefined);
  // The round in the query makes each address a new one, so the document itself isn't answered
  // from the cache. Here too the first round is dropped.
  for (let round = 0; round <= OPENINGS; round++) {
    const { at } = await other.timeLoad(`${address}?${round}`, "#actions button");
    if (round > 0) alone.push(at);
  }
  await other.close();
  // If the median is 180 ms in the client and 110 ms alone, 70 ms is noted. The next figure
  // divides running totals in seconds: 0.1 s of tasks within 20 s is 0.5 %.
  note("A mini app opened, more than its page alone needs", ms(median(inClient) - median(alone)), "100 ms");
  const share = ((after.TaskDuration - before.TaskDuration) / IDLE_SECONDS) * 100;
  note("A mini app in its bubble, share of the client's main thread", `${share.toFixed(2)} %`, "0 %");
}
