/**
 * What differs between installations of the client. The page carries the values as JSON in the element
 * `velk-config`: whoever serves the page writes them, so one build runs against any server.
 */
interface ClientConfig {
  /** Scheme and host, no trailing slash: CDN mirrors 1 to 3, the primary API host, the backup API host. */
  apiOrigins: readonly [string, string, string, string, string];
  /** Where share links lead, without a trailing slash. */
  webHost: string;
  /** The STUN server for calls when the API names none. */
  stunServer: string;
  contactEmail: string;
  /** Who answers for the users' data, as written in Russian and in Latin letters. */
  dataControllerName: { ru: string; latin: string };
  /** The app's page in the phone store; only builds that the store distributes need it. */
  storePageUrl: string;
  /** The public folder of installers and bundles, ending in "/"; without one the phone apps renew nothing. */
  bucket: string;
  appVersion: string;
  /** A number as text; anything else counts as 0. */
  appBuild: string;
}

const REQUIRED = ["apiOrigins", "webHost", "contactEmail", "dataControllerName"] as const;

function readPage(): Partial<ClientConfig> {
  if (typeof document === "undefined") return {};
  const text = document.getElementById("velk-config")?.textContent;
  if (!text) return {};
  return JSON.parse(text) as Partial<ClientConfig>;
}

/** Made-up values for unit tests and pages without any: names that lead nowhere. */
const PLACEHOLDERS: ClientConfig = {
  apiOrigins: [
    "https://cdn1.ovk.invalid",
    "https://cdn2.ovk.invalid",
    "https://cdn3.ovk.invalid",
    "https://api1.ovk.invalid",
    "https://api2.ovk.invalid",
  ],
  webHost: "https://ovk.invalid",
  stunServer: "stun:stun.ovk.invalid:3478",
  contactEmail: "hello@ovk.invalid",
  dataControllerName: { ru: "Алексей Образцов", latin: "Aleksei Obraztsov" }, // not translated
  storePageUrl: "",
  bucket: "",
  appVersion: import.meta.env?.VITE_APP_VERSION ?? "0.1.0",
  appBuild: import.meta.env?.VITE_APP_BUILD ?? "dev",
};

function load(): ClientConfig {
  const page = readPage();
  const missing = REQUIRED.filter((key) => !page[key]);
  if (missing.length > 0 && import.meta.env?.PROD) {
    throw new Error(`OVK: the page has no settings for ${missing.join(", ")}. See "Settings" in the README.`);
  }
  return { ...PLACEHOLDERS, ...page };
}

export const config: ClientConfig = load();

export const buildNumber: number = Number.parseInt(config.appBuild, 10) || 0;

/** The client's version and build number, as crash records and reports write them and manifests of bundles name it. */
export const clientVersion = `${config.appVersion}-${config.appBuild}`;
