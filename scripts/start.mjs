/** `npm start`: the local service, and the client served for development. */
import { createServer } from "vite";
import { answerTile, FolderInUse, PAGE_PORT, startSampleService, tellAccounts } from "./local-service.mjs";

const service = await startSampleService().catch((error) => {
  if (!(error instanceof FolderInUse)) throw error;
  console.error(`\n  OVK runs already, at ${error.address}\n`);
  process.exit(1);
});

const page = await createServer({
  server: {
    port: PAGE_PORT,
    // broadcast pages open their socket on the host that served them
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
  bucket: service.bucket,
  webHost: new URL(address).origin, // share links lead to this very page
});
service.tellAddress(address);
tellAccounts(`at ${address}`);

let isStopping = false;
for (const signal of ["SIGINT", "SIGTERM"]) {
  process.on(signal, async () => {
    if (isStopping) process.exit(1);
    isStopping = true;
    await Promise.allSettled([page.close(), service.close()]);
    process.exit(0);
  });
}
