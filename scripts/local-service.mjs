/**
 * The local service with lively sample data, beside the client in a browser as well as in the desktop shell.
 * Everything that people write lies in .local/service; delete that folder to start afresh.
 */
import { runnerImport } from "vite";

/** The desktop shell's development window looks here. */
export const PAGE_PORT = 5143;
const SERVICE_PORTS = [4601, 4602, 4603, 4604, 4605];

const { module } = await runnerImport(new URL("../service/index.ts", import.meta.url).pathname);
export const { answerTile, FolderInUse, FRIENDS, SAMPLE_ACCOUNTS, startService } =
  /** @type {typeof import("../service/index")} */ (module);

/** Fails with `FolderInUse` when it runs already. */
export const startSampleService = () =>
  startService({
    folder: ".local/service",
    state: "sample",
    lively: true,
    ports: SERVICE_PORTS,
    sideDoor: true,
    settings: { webHost: `http://localhost:${PAGE_PORT}` },
  });

/** @param {string} where */
export function tellAccounts(where) {
  console.log(`\n  OVK runs ${where}\n\n  Sample accounts (open a second one in a private window):`);
  for (const { login, password } of SAMPLE_ACCOUNTS.slice(0, 2)) {
    console.log(`    ${login.padEnd(8)} password ${password.padEnd(12)} ${login}@ovk.invalid`);
  }
  const others = [...SAMPLE_ACCOUNTS.slice(2), ...FRIENDS].map(
    ({ login, password }) => `${login} (${password})`,
  );
  console.log(`    For a call of six: ${others.join(", ")}`);
  console.log("\n  E-mail codes are printed here. Ctrl+C stops everything.\n");
}
