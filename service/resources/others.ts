import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { requireAdmin } from "../profiles";

/** The client asks again and again until it sees a relay server among them; between two local pages none is needed. */
export const ICE_SERVERS = [
  { urls: "stun:127.0.0.1:3478" },
  { urls: "turn:127.0.0.1:3478", username: "local", credential: "local" },
];

/** Small things without records of their own, and a refusal for whatever no resource answers. */
export function others(api: Api, service: Service): void {
  api.get("/ice-servers/", (c) => {
    callerOf(c);
    return c.json({ iceServers: ICE_SERVERS });
  });

  api.post("/push/register/", async (c) => {
    const { sessionId } = callerOf(c);
    const session = service.sessions.get(sessionId);
    if (session) service.sessions.setPushToken(session, textOf(await bodyOf(c), "token"));
    return c.json({});
  });

  api.get("/friendships/", (c) => {
    callerOf(c);
    return c.json([]);
  });

  api.all("/admin/*", (c) => {
    requireAdmin(service, callerOf(c));
    return refuse(c.req.method === "GET" ? 404 : 400, "Местный сервис этого ещё не умеет");
  });

  api.all("*", (c) => {
    callerOf(c);
    // a 404 would mean "not there" to the client, a 5xx would make it try elsewhere
    return c.req.method === "GET"
      ? refuse(404, "Здесь ничего нет")
      : refuse(400, "Местный сервис этого ещё не умеет");
  });
}
