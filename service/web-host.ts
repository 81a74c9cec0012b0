import { once } from "node:events";
import { readFileSync, statSync } from "node:fs";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { extname, join, resolve } from "node:path";
import { gzipSync } from "node:zlib";
import { writePageConfig } from "../scripts/page-config.mjs";
import { CONTENT_TYPES, contentTypeOf, headersOf, placeInside } from "../scripts/static-files.mjs";
import { forwardSockets } from "./forwarding";
import { answerTile } from "./tiles";

/** Only these types are compressed: pictures and the like are already. */
const PACKABLE = /^(text|application\/(json|manifest|wasm)|image\/svg)/;
/** Names and ids in these routes may look like a file name, such as "/u/anna.js": they get the page all the same. */
const SHARE_ROUTE = /^\/(u|c|t|sp|stp|kt|pl|air|profile)\//;
/** With these two files phones let the apps open share links themselves. */
const IOS_LINKS = {
  applinks: {
    details: [
      {
        appIDs: ["LOCAL.app.ovk"],
        components: ["/u/*", "/c/*", "/sp/*", "/stp/*", "/t/*", "/pl/*", "/kt/*"].map((path) => ({
          "/": path,
        })),
      },
    ],
  },
};
const ANDROID_LINKS = [
  {
    relation: ["delegate_permission/common.handle_all_urls"],
    target: { namespace: "android_app", package_name: "app.ovk", sha256_cert_fingerprints: [] },
  },
];
/** Old installs look for the first worker under its second name. */
const WORKERS = ["/service-worker.js", "/sw.js"];

const DELETE_ACCOUNT_PAGE = `<!doctype html>
<html lang="ru">
<meta charset="utf-8" />
<meta name="viewport" content="width=device-width, initial-scale=1" />
<title>OVK: удаление аккаунта</title>
<style>body { font: 16px/1.5 system-ui, sans-serif; max-width: 36rem; margin: 3rem auto; padding: 0 1rem; }</style>
<h1>Удаление аккаунта</h1>
<p>Откройте OVK и выберите «Профиль → Конфиденциальность → Удалить аккаунт». Понадобится пароль.</p>
<p>Вместе с аккаунтом исчезнут профиль, сообщения и загруженные файлы. Вернуть их нельзя.</p>
<h2 lang="en">Deleting your account</h2>
<p lang="en">Open OVK and choose “Profile → Privacy → Delete account”. You will be asked for your password.</p>
<h2 lang="ko">계정 삭제</h2>
<p lang="ko">OVK에서 ‘프로필 → 개인정보 보호 → 계정 삭제’를 선택하세요. 비밀번호가 필요합니다.</p>
</html>
`;

interface WebHostOptions {
  /** The built client. */
  folder: string;
  /** The settings written into the page; `webHost` is this host unless given. */
  config: Record<string, unknown>;
  /** When another program holds it, a free one is taken. */
  port?: number;
  /** Name or address in `origin`, as for the service. */
  hostname?: string;
}

export interface WebHost {
  origin: string;
  close(): Promise<void>;
}

interface Asset {
  body: Buffer;
  type: string;
  cache: string;
  /** Packed on first use: the bench loads the same files hundreds of times. */
  gzip?: Buffer;
}

function textAsset(text: string, type = contentTypeOf("index.html")): Asset {
  return { body: Buffer.from(text), type, cache: "no-cache" };
}

/** Serves a built client as its real web host does: every route answers the page. The build must not change. */
export async function startWebHost(options: WebHostOptions): Promise<WebHost> {
  const folder = resolve(options.folder);
  const html = readFileSync(join(folder, "index.html"), "utf8");
  let page = textAsset("");
  const assets = new Map<string, Asset>([
    ["/delete-account", textAsset(DELETE_ACCOUNT_PAGE)],
    ["/.well-known/apple-app-site-association", textAsset(JSON.stringify(IOS_LINKS), "application/json")],
    ["/.well-known/assetlinks.json", textAsset(JSON.stringify(ANDROID_LINKS), "application/json")],
  ]);

  const find = (path: string): Asset | null => {
    if (path === "/" || path === "/index.html") return page;
    const asset = assets.get(path) ?? readAsset(folder, path);
    if (asset) {
      assets.set(path, asset);
      return asset;
    }
    if (path === "/sw.js") return find("/service-worker.js");
    // a missing file must not look like a script or a picture that is there
    return extname(path) in CONTENT_TYPES && !SHARE_ROUTE.test(path) ? null : page;
  };

  const server = createServer((request, response) => {
    if (answerTile(request, response)) return;
    const asset = ["GET", "HEAD"].includes(request.method ?? "") ? find(pathOf(request)) : null;
    if (asset) send(request, response, asset);
    else response.writeHead(404, { "Content-Type": "text/plain" }).end("Not found");
  });
  const primary = Array.isArray(options.config.apiOrigins) ? options.config.apiOrigins[3] : undefined;
  const endSockets = primary ? forwardSockets(server, "/ws/obs/", String(primary)) : () => {};
  const listen = async (port: number) => {
    server.listen(port, options.hostname ? undefined : "127.0.0.1");
    await once(server, "listening");
  };
  await listen(options.port ?? 0).catch(() => listen(0));
  const origin = `http://${options.hostname ?? "127.0.0.1"}:${(server.address() as AddressInfo).port}`;
  page = textAsset(writePageConfig(html, { webHost: origin, ...options.config }));

  return {
    origin,
    close: () =>
      new Promise((done) => {
        server.close(() => done());
        server.closeAllConnections();
        endSockets();
      }),
  };
}

function pathOf(request: IncomingMessage): string {
  const path = (request.url ?? "/").replace(/[?#].*$/, "").replace(/(?<=.)\/$/, "");
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}

/** The file that the path names, if it lies inside the folder. */
function readAsset(folder: string, path: string): Asset | null {
  const file = placeInside(folder, path);
  if (!file || !statSync(file, { throwIfNoEntry: false })?.isFile()) return null;
  const isNamedByContent = path.startsWith("/assets/");
  const cache = isNamedByContent ? "public, max-age=31536000, immutable" : "no-cache";
  return {
    body: readFileSync(file),
    type: contentTypeOf(path),
    cache: WORKERS.includes(path) ? "no-store" : cache,
  };
}

function send(request: IncomingMessage, response: ServerResponse, asset: Asset): void {
  const isPacked = PACKABLE.test(asset.type) && /\bgzip\b/.test(String(request.headers["accept-encoding"]));
  if (isPacked) asset.gzip ??= gzipSync(asset.body);
  const body = (isPacked && asset.gzip) || asset.body;
  response.writeHead(200, {
    ...headersOf(asset.type),
    "Content-Length": body.length,
    "Cache-Control": asset.cache,
    Vary: "Accept-Encoding",
    ...(isPacked && { "Content-Encoding": "gzip" }),
  });
  response.end(request.method === "HEAD" ? undefined : body);
}
