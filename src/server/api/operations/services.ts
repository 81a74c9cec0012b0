import { GET, operations, POST, send } from "../operation";
import type { MetricsReport, RegistrationsReport } from "../records";

interface LiveTextFields {
  text: string;
  to: string;
  other?: string;
  from?: string;
}

const obsKey = (operation: typeof GET) =>
  send(operation`/obs/key/`.picks<string | undefined>("key").or("Не удалось получить ссылку для OBS"));

/** Calls, live translation and the administrators' figures. */
export const services = {
  ...operations({
    getAdminRegistrations: (from: string, to: string, tz: number) =>
      GET`/admin/registrations/`
        .ask({ from, to, tz })
        .gives<RegistrationsReport>()
        .on(403, "403")
        .or("HTTP {status}"),
    getAdminMetrics: (range: string, tz: number) =>
      GET`/admin/metrics/`.ask({ range, tz }).gives<MetricsReport>().on(403, "403").or("HTTP {status}"),
    getIceServers: () => GET`/ice-servers/`.lists<RTCIceServer>("iceServers").or("{status}"),
    liveText: (fields: LiveTextFields) =>
      POST`/live/text/`
        .json(fields)
        .mayGive<{ translation: string; from: string; to: string }>()
        .errorOr("Не удалось перевести"),
  }),

  /** The key with which a streaming program sends into a call; made when there is none yet, or anew. */
  async obsKey(renew = false): Promise<string | undefined> {
    const known = renew ? undefined : await obsKey(GET);
    return known || obsKey(POST);
  },
};
