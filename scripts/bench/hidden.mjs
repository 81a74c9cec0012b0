/** What a window costs that nobody looks at. */
import { note, wait } from "./figures.mjs";
import { newestChats, openBrowser, rowOf, startPage } from "./world.mjs";

const HIDDEN_SECONDS = 65; // the list is read anew once a minute

export async function measureHidden() {
  const page = await openBrowser("anna");
  const [newest] = await newestChats(1);
  await page.timeLoad(startPage, rowOf(newest));
  // Opening a page turned focus emulation on. It has to be off before another tab covers this one,
  // or the page wouldn't count as hidden.
  await page.setFocused(false);
  await page.openTab();
  await wait(5000);
  if ((await page.run(() => document.visibilityState)) !== "hidden") throw new Error("The page isn't hidden");

  const before = await page.readMetrics();
  await wait(HIDDEN_SECONDS * 1000);
  const after = await page.readMetrics();
  // ProcessTime is a running total in seconds, so 0.325 s more within 65 s is 0.5 %.
  const share = ((after.ProcessTime - before.ProcessTime) / HIDDEN_SECONDS) * 100;
  await page.close();
  note("Hidden window, share of a core", `${share.toFixed(2)} %`, "0.5 %");
}
