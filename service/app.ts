import { Hono, type MiddlewareHandler } from "hono";
import { BUCKET, serveBucket } from "./bucket";
import { type Env, Refusal, type Resource, type Service } from "./context";
import { downloadsPage } from "./downloads-page";
import { emojiAnimation, emojiPicture } from "./emoji";
import type { SideDoor } from "./side-door";
import type { Traffic } from "./traffic";
import { webappPage } from "./webapp-page";

/** Which of the five ports plays the primary host. */
export const PRIMARY = 3;

/** For so long browsers keep the permission to ask from another origin. */
const PERMISSION_SECONDS = "600";

/** Pages on this machine, the desktop shell's and the phone apps' own schemes. */
const LOCAL_PAGE =
  /^(https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?|app:\/\/velk|capacitor:\/\/localhost)$/;

interface AppOptions {
  service: Service;
  traffic: Traffic;
  resources: readonly Resource[];
  pageOrigins: readonly string[];
  /** Null: the side door doesn't answer over HTTP. */
  sideDoor: SideDoor | null;
}

/** Everything that the five ports answer over HTTP. */
export function createApp({ service, traffic, resources, pageOrigins, sideDoor }: AppOptions): Hono<Env> {
  const app = new Hono<Env>();
  app.onError((error, c) => {
    if (error instanceof Refusal) return c.json(error.body, error.status);
    console.error(`service: ${c.req.method} ${c.req.path} failed`, error);
    return c.json({ error: "Внутренняя ошибка сервера" }, 500);
  });
  app.use(allowPages(pageOrigins));
  if (sideDoor) openSideDoor(app, sideDoor);
  app.use(identify(service), traffic.handle);

  app.get("/health", (c) => c.json({ ok: true }));
  app.get("/apk/version.json", (c) => c.json(service.settings.newestApp));
  app.get("/apk/", onPrimary, (c) => c.html(downloadsPage(service.settings.newestApp)));
  app.get(`/${BUCKET}/:path{.+}`, (c) => serveBucket(c, service, c.req.param("path")));
  app.get("/dl/:path{.+}", onPrimary, (c) => serveBucket(c, service, `installers/${c.req.param("path")}`));
  app.get("/apps/:name/*", (c) => webappPage(c, service));
  app.get("/media/noto/:code/emoji.svg", (c) => emojiPicture(c.req.param("code")));
  app.get("/media/noto/:code/lottie.r2.json", (c) => emojiAnimation(c.req.param("code")));
  app.on(["GET", "HEAD"], ["/media/:id", "/media/emoji/:id", "/media/stickers/graffiti/:id"], (c) =>
    service.files.serve(c),
  );

  const api = new Hono<Env>();
  for (const resource of resources) resource(api, service);
  app.route("/api", api);
  return app;
}

/** For routes that only the primary host has. */
const onPrimary: MiddlewareHandler<Env> = async (c, next) => (c.env.host === PRIMARY ? next() : c.notFound());

/**
 * POST /side-door/<operation> with the list of its arguments as JSON; the answer is what it gives. The JSON type
 * is insisted on: a page of another site could send any other without asking.
 */
function openSideDoor(app: Hono<Env>, sideDoor: SideDoor): void {
  app.post("/side-door/:operation", async (c) => {
    const name = c.req.param("operation");
    if (!Object.hasOwn(sideDoor, name)) throw new Refusal(404, { error: `No operation "${name}"` });
    const isJson = c.req.header("Content-Type")?.startsWith("application/json");
    const input: unknown = isJson ? await c.req.json().catch(() => null) : null;
    if (!Array.isArray(input)) throw new Refusal(400, { error: "Send the arguments as a JSON list" });
    const operation = sideDoor[name as keyof SideDoor] as (...input: unknown[]) => unknown;
    return c.json(((await operation(...input)) ?? null) as object | null);
  });
}

/** The client's page lies on another origin; media may be read by every page, without credentials. */
function allowPages(pageOrigins: readonly string[]): MiddlewareHandler<Env> {
  return async (c, next) => {
    const origin = c.req.header("Origin") ?? "";
    const isMedia = c.req.path.startsWith("/media/");
    const isKnown = LOCAL_PAGE.test(origin) || pageOrigins.includes(origin);
    if (c.req.method === "OPTIONS") c.res = new Response(null, { status: 204 });
    else await next();
    if (c.get("isClosedToPages") || !(isMedia || isKnown)) return;
    const { headers } = c.res;
    headers.set("Access-Control-Allow-Origin", isMedia ? "*" : origin);
    headers.append("Vary", "Origin");
    headers.set("Access-Control-Expose-Headers", "ETag, Content-Length, Content-Range");
    if (c.req.method !== "OPTIONS") return;
    headers.set("Access-Control-Allow-Methods", "GET, HEAD, POST, PUT, PATCH, DELETE");
    // "*" wouldn't cover Authorization
    headers.set("Access-Control-Allow-Headers", "Authorization, Content-Type, If-None-Match, Range");
    headers.set("Access-Control-Max-Age", PERMISSION_SECONDS);
  };
}

/** Reads the token. An empty Authorization header is how signed-out clients ask: it means nobody. */
function identify({ sessions }: Service): MiddlewareHandler<Env> {
  return async (c, next) => {
    const token = /^Bearer\s+(\S+)$/i.exec(c.req.header("Authorization") ?? "")?.[1];
    const verdict = token === undefined ? { detail: "" } : sessions.check(token, "access");
    if ("detail" in verdict) {
      c.set("caller", null);
      c.set("tokenFault", verdict.detail);
    } else {
      const { user, device, id } = verdict.session;
      c.set("caller", { userId: user, deviceId: device, sessionId: id });
      sessions.seen(verdict.session);
    }
    await next();
  };
}
