import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { Action } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { ownProfile } from "@/stores/profile";

interface KeptList {
  actions: readonly Action[];
  /** The server leaves out what is for adults where nobody asked for it. */
  withAdult: boolean;
  /** Rises with every request. */
  request: number;
}

/** The actions that one may do, for as long as the page lives; null before the first answer. */
export const actionList = createStore<KeptList | null>(null);

let requests = 0;

/** What everybody may do to each other here, asked for once. */
export async function loadActions(force = false): Promise<readonly Action[]> {
  const withAdult = ownProfile.get()?.allow_adult === true;
  const kept = actionList.get();
  if (kept && !force && kept.withAdult === withAdult) return kept.actions;
  // without this, the answer to a request from before the change would be used again
  if (kept || force) forgetSharedReads();
  requests += 1;
  const request = requests;
  const actions = await api.getActions();
  // an answer to an older question may come last
  actionList.set((held) => (held && held.request > request ? held : { actions, withAdult, request }));
  return actions;
}
