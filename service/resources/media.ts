/*
 * Signs a storage key into an address that expires after an hour, for callers who may see the
 * file.
 */
import { type Api, callerOf, refuse, type Service } from "../context";
import { keyOf } from "../files";

const SIGNED_LIFE_MS = 60 * 60_000;

/** Addresses for storage keys. */
export function media(api: Api, service: Service): void {
  api.get("/media/sign/", (c) => {
    const { userId } = callerOf(c);
    const key = keyOf(c.req.query("key") ?? "");
    // An unusable key and a forbidden file get the same 404.
    if (!key || !service.files.maySee(userId, key)) refuse(404, "Файл не найден");
    return c.json({ url: service.files.sign(key, Date.now() + SIGNED_LIFE_MS) });
  });
}
