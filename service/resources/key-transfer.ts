import { randomInt, randomUUID } from "node:crypto";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { Limit } from "../limit";

/** How long the keys of secret chats may take from one device to another. */
const LIFE_MS = 10 * 60_000;

interface KeyTransfer {
  id: string;
  /** Six digits that a person types on the old device. */
  code: string;
  user: string;
  /** Public key of the new device. */
  pub: string;
  expires_at: string;
  /** The keys, sealed for `pub`: the service can't read them. */
  blob?: string;
  old_pub?: string;
}

/** Carries secret-chat keys from one device of a user to another, without being able to open them. */
export function keyTransfer(api: Api, service: Service): void {
  const transfers = service.store.collection<KeyTransfer>("key-transfers");
  const guesses = new Limit(service, 20, 60_000);
  service.on("accountDeleted", (userId) => transfers.removeWhere(({ user }) => user === userId));

  /** Finds only the user's own transfers: somebody else's code counts as unknown. */
  const find = (userId: string, idOrCode: string): KeyTransfer => {
    const found = transfers.find(
      ({ id, code, user, expires_at }) =>
        user === userId && (id === idOrCode || code === idOrCode) && Date.parse(expires_at) > Date.now(),
    );
    if (!found) refuse(404, "Передача ключей не найдена или её время вышло");
    return found;
  };
  const shown = ({ id, code, expires_at, pub }: KeyTransfer) => ({ id, code, expires_at, pub });

  api.post("/secret-transfer/", async (c) => {
    const { userId } = callerOf(c);
    const pub = textOf(await bodyOf(c), "pub");
    if (pub === "") refuse(400, "Нет ключа нового устройства");
    transfers.removeWhere(({ expires_at }) => Date.parse(expires_at) <= Date.now());
    const transfer = transfers.put({
      id: randomUUID(),
      code: String(randomInt(1_000_000)).padStart(6, "0"),
      user: userId,
      pub,
      expires_at: new Date(Date.now() + LIFE_MS).toISOString(),
    });
    return c.json(shown(transfer));
  });

  api.get("/secret-transfer/:id/", (c) => {
    const { userId } = callerOf(c);
    if (!guesses.allows(userId)) refuse(429, "Слишком много попыток — подождите минуту");
    return c.json(shown(find(userId, c.req.param("id"))));
  });

  api.post("/secret-transfer/:id/blob/", async (c) => {
    const { userId } = callerOf(c);
    const transfer = find(userId, c.req.param("id"));
    const body = await bodyOf(c);
    const blob = textOf(body, "blob");
    const old_pub = textOf(body, "old_pub");
    if (blob === "" || old_pub === "") refuse(400, "Ключи не переданы");
    transfers.put({ ...transfer, blob, old_pub });
    // sent again after a lost reply: the partners have their line already
    if (transfer.blob === undefined && Array.isArray(body.chats)) {
      service.tell("keysMoved", userId, body.chats.map(String));
    }
    return c.json({});
  });

  api.get("/secret-transfer/:id/blob/", (c) => {
    const { blob, old_pub, pub } = find(callerOf(c).userId, c.req.param("id"));
    return c.json({ ready: blob !== undefined, blob: blob ?? null, old_pub: old_pub ?? null, pub });
  });
}
