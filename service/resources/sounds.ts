import type { NotificationSound } from "@/server/api/records";
import { type Api, callerOf, refuse, type Service } from "../context";
import type { Collection } from "../store";

export const soundsOf = (service: Service): Collection<NotificationSound> =>
  service.store.collection<NotificationSound>("sounds");

/** A sound that members hear for messages of a group or channel; none for the ordinary one. */
export function soundOf(service: Service, id: unknown): NotificationSound | null {
  if (id === null || id === "") return null;
  return soundsOf(service).get(String(id)) ?? refuse(404, "Такого звука больше нет");
}

export function sounds(api: Api, service: Service): void {
  api.get("/sounds/", (c) => {
    callerOf(c);
    return c.json(soundsOf(service).all());
  });
}
