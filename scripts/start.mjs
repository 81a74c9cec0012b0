/**
 * `npm start`: the local service with lively sample data, and the client served for development.
 * Everything that people write lies in .local/service; delete that folder to start afresh.
 */
import { createServer, runnerImport } from "vite";

/** The desktop shell's development window looks here. */
const PAGE_PORT = 5143;
const SERVICE_PORTS = [4601, 4602, 4603, 4604, 4605];

const { module } = await runnerImport(new URL("../service/index.ts", import.meta.url).pathname);
const { answerTile, FolderInUse, FRIENDS, SAMPLE_ACCOUNTS, startService } =
  /** @type {typeof import("../service/index")} */ (module);

const service = await startService({
  folder: ".local/service",
  state: "sample",
  lively: true,
  ports: SERVICE_PORTS,
  sideDoor: true,
  settings: { webHost: `http://localhost:${PAGE_PORT}` },
}).catch((error) => {
  if (!(error instanceof FolderInUse)) throw error;
  console.error(`\n  OVK runs already, at ${error.address}\n`);
  process.exit(1);
});

const page = await createServer({
  server: {
    port: PAGE_PORT,
    // broadcast pages look for their socket where they were loaded from
    proxy: { "/ws/obs/": { target: service.origins[3], ws: true } },
  },
  plugins: [
    {
      name: "map-tiles",
      configureServer: ({ middlewares }) => {
        middlewares.use((request, response, next) => void (answerTile(request, response) || next()));
      },
    },
  ],
});
await page.listen();
const address = page.resolvedUrls?.local[0] ?? `http://localhost:${PAGE_PORT}/`;
process.env.OVK_PAGE_CONFIG = JSON.stringify({
  apiOrigins: service.origins,
  webHost: new URL(address).origin, // share links lead to this very page
});
service.tellAddress(address);

console.log(`\n  OVK runs at ${address}\n\n  Sample accounts (open a second one in a private window):`);
for (const { login, password } of SAMPLE_ACCOUNTS.slice(0, 2)) {
  console.log(`    ${login.padEnd(8)} password ${password.padEnd(12)} ${login}@ovk.invalid`);
}
const others = [...SAMPLE_ACCOUNTS.slice(2), ...FRIENDS].map(
  ({ login, password }) => `${login} (${password})`,
);
console.log(`    For a call of six: ${others.join(", ")}`);
console.log("\n  E-mail codes are printed here. Ctrl+C stops everything.\n");

let isStopping = false;
for (const signal of ["SIGINT", "SIGTERM"]) {
  process.on(signal, async () => {
    if (isStopping) process.exit(1);
    isStopping = true;
    await Promise.allSettled([page.close(), service.close()]);
    process.exit(0);
  });
}
