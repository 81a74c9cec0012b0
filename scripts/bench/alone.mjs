/** Parts of the client built by themselves: the window around them has costs of its own. */
import { fileURLToPath } from "node:url";
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { build } from "vite";
import { median, note } from "./figures.mjs";
import { browser, client, service } from "./world.mjs";

/** Gives what a function of an entry in `alone/` has measured. @param {string} entry @param {string} call @returns {Promise<any>} */
async function runAlone(entry, call) {
  const built = await build({
    // the client's own has several pages
    configFile: false,
    plugins: [react(), tailwindcss()],
    resolve: { alias: { "@": fileURLToPath(new URL("../../src", import.meta.url)) } },
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: {
      write: false,
      lib: { entry: `scripts/bench/alone/${entry}`, formats: ["iife"], name: "bench" },
      rolldownOptions: { output: { codeSplitting: false } },
    },
  });
  const { output } = /** @type {import("vite").Rolldown.RolldownOutput} */ ([built].flat()[0]);
  const page = await browser.newPage();
  await page.goto(`${client.origin}/delete-account`);
  const settings = {
    apiOrigins: service.origins,
    webHost: client.origin,
    contactEmail: "-",
    dataControllerName: {},
  };
  await page.setContent(
    `<script type="application/json" id="velk-config">${JSON.stringify(settings)}</script>`,
  );
  for (const part of output) {
    if (part.type === "chunk") await page.addScriptTag({ content: part.code });
    else if (part.fileName.endsWith(".css")) await page.addStyleTag({ content: String(part.source) });
  }
  const measured = await page.evaluate(`bench.${call}`);
  await page.close();
  return measured;
}

/** The longest message that people can send. */
export async function measureText() {
  const times = await runAlone("text.tsx", "timeLongestText()");
  note("Longest text, parsed and drawn", `${median(times).toFixed(1)} ms`, "8 ms");
}

export async function measureHeldMessages() {
  const times = await runAlone("message.tsx", "timeAll([100, 10000])");
  const each = times.map((/** @type {number[]} */ rounds) => median(rounds).toFixed(1));
  note("A message that arrives, after 100 and 10,000 were read", `${each.join(", ")} ms`, "the same");
}
