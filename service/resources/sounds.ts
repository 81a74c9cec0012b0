import type { NotificationSound } from "@/server/api/records";
import { type Api, callerOf, refuse, type Service } from "../context";
import type { Collection } from "../store";
import { isPackOf, soundPacksOf } from "./sound-packs";

export const soundsOf = (service: Service): Collection<NotificationSound> =>
  service.store.collection<NotificationSound>("sounds");

/** A sound that members hear for messages of a group or channel; none for the ordinary one. */
export function soundOf(service: Service, id: unknown): NotificationSound | null {
  if (id === null || id === "") return null;
  return soundsOf(service).get(String(id)) ?? refuse(404, "Такого звука больше нет");
}

export function sounds(api: Api, service: Service): void {
  api.get("/sounds/", (c) => {
    const { userId } = callerOf(c);
    // packs of others too: the sound of a group may come from the pack of another administrator
    const list = soundsOf(service)
      .all()
      .map((sound) => {
        const pack = sound.pack ? soundPacksOf(service).get(sound.pack) : undefined;
        return {
          ...sound,
          pack: pack?.id ?? null,
          pack_name: pack?.name ?? null,
          pack_mine: !pack || isPackOf(pack, userId),
          pack_adult: pack?.is_adult === true,
        } satisfies NotificationSound;
      });
    return c.json(list);
  });
}
