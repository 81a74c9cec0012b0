/**
 * The client's services without a screen: flows drive them by hand, in a real browser and against the real
 * service. `page.evaluate(() => lib.api.getChats())` reaches them.
 */

import { deviceId } from "@/platform/device";
import { api } from "@/server/api";
import { isUploadCancelled } from "@/server/http";
import { loadSecretChats } from "@/server/secret";
import { watchSession } from "@/server/session";
import * as socket from "@/server/socket";

const services = {
  api,
  deviceId,
  isUploadCancelled,
  loadSecretChats,
  socket,
  /** The stores of the chats: most flows here do without them. */
  loadChatting: () => import("./chatting"),
  loadWriting: () => import("./writing"),
  loadCalling: () => import("./calling"),
};

declare global {
  var lib: typeof services;
}

globalThis.lib = services;
watchSession();
