import { type Api, callerOf, refuse, type Service } from "../context";

/** Answers what no resource answers yet, in the shape that the client expects. */
export function firstDay(api: Api, _service: Service): void {
  api.all("*", (c) => {
    callerOf(c);
    if (c.req.method === "GET") refuse(404, "Не найдено");
    refuse(400, "Местный сервис этого ещё не умеет");
  });
}
