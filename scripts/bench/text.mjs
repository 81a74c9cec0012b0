/** The longest message that people can send. */
import { build } from "vite";
import { median, note } from "./figures.mjs";
import { browser, client, service } from "./world.mjs";

/** Built by itself: the window around a message has costs of its own. */
export async function measureText() {
  // Nothing is written to disk. The iife format puts the exports on a global named bench, which
  // the evaluate call below relies on, and without code splitting the first output holds all the
  // code. NODE_ENV has to be replaced here because a library build leaves it in place and a
  // browser has no process object.
  const built = await build({
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: {
      write: false,
      lib: { entry: "scripts/bench/text/main.tsx", formats: ["iife"], name: "bench" },
      rolldownOptions: { output: { codeSplitting: false } },
    },
  });
  const { output } = /** @type {import("vite").Rolldown.RolldownOutput} */ ([built].flat()[0]);
  const page = await browser.newPage();
  // Visited first for its origin, which the document keeps when setContent replaces its content.
  await page.goto(`${client.origin}/delete-account`);
  const settings = {
    apiOrigins: service.origins,
    webHost: client.origin,
    contactEmail: "-",
    dataControllerName: {},
  };
  // The settings must stand in the page before the script is added, so that its code can find them
  // as soon as it runs.
  await page.setContent(
    `<script type="application/json" id="velk-config">${JSON.stringify(settings)}</script>`,
  );
  await page.addScriptTag({ content: output[0].code });
  const times = await page.evaluate("bench.timeLongestText()");
  await page.close();
  note("Longest text, parsed and drawn", `${median(/** @type {number[]} */ (times)).toFixed(1)} ms`, "8 ms");
}
