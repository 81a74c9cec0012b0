/*
 * Gives each user one key for broadcast pages and links those pages with the user's clients. Keys
 * are stored under the user's id, so a new one takes the place of the old.
 */
import { randomBytes } from "node:crypto";
import { type Api, callerOf, type Service } from "../context";

/** The key in somebody's broadcast links: whoever has it sees and hears the calls that they broadcast. */
interface ObsKey {
  /** The user's. */
  id: string;
  key: string;
}

const keys = (service: Service) => service.store.collection<ObsKey>("obs-keys");

export const ownerOfObsKey = (service: Service, key: string): string | undefined =>
  keys(service).find((entry) => entry.key === key)?.id;

export function obs(api: Api, service: Service): void {
  api.get("/obs/key/", (c) => {
    const key = keys(service).get(callerOf(c).userId)?.key;
    return c.json(key ? { key } : {});
  });

  api.post("/obs/key/", (c) => {
    const { userId } = callerOf(c);
    const { key } = keys(service).put({ id: userId, key: randomBytes(24).toString("base64url") });
    // Comes after the new key is stored, so a page that reconnects at once with the old key no
    // longer finds an owner.
    service.obsPages.revoke(userId);
    return c.json({ key });
  });

  service.onFrame("obs_signal", ({ userId }, { data }) => service.obsPages.tell(userId, data));

  service.on("accountDeleted", (userId) => {
    keys(service).remove(userId);
    service.obsPages.revoke(userId);
  });
}
