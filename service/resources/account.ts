import type { Api, Service } from "../context";
import { callerOf, Refusal } from "../context";
import { accountsOf } from "../profiles";
import { SESSION_ENDED } from "../sessions";

export function account(api: Api, service: Service): void {
  const accounts = accountsOf(service);

  api.post("/account/accept-terms/", (c) => {
    const own = accounts.get(callerOf(c).userId);
    if (!own) throw new Refusal(401, { detail: SESSION_ENDED });
    const terms_accepted_at = own.profile.terms_accepted_at ?? service.now();
    accounts.put({ ...own, profile: { ...own.profile, terms_accepted_at } });
    return c.json({ terms_accepted_at });
  });
}
