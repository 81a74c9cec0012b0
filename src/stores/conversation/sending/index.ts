/**
 * What can be sent, one file a kind. A new kind is a courier and its line below; waiting for answers, keeping the order
 * and giving back what failed are the outbox's. Secret chats need couriers of their own, which seal before they send.
 */
import type { Content } from "../types";
import type { Courier } from "./courier";
import { textCourier } from "./text";

export type { Courier, Parcel } from "./courier";

/** null for what can't be sent yet. */
export function courierFor(content: Content): Courier | null {
  if ("files" in content && content.files.length === 0) return textCourier as Courier;
  return null;
}
