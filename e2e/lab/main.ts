/**
 * The client's services without a screen: flows drive them by hand, in a real browser and against the real
 * service. `page.evaluate(() => lib.api.getChats())` reaches them.
 */
import { api } from "@/lib/api";
import { deviceId } from "@/lib/device";
import { isUploadCancelled } from "@/lib/http";
import { loadSecretChats } from "@/lib/secret";
import { watchSession } from "@/lib/session";
import * as socket from "@/lib/socket";

const services = { api, deviceId, isUploadCancelled, loadSecretChats, socket };

declare global {
  var lib: typeof services;
}

globalThis.lib = services;
watchSession();
