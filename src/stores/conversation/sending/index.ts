/**
 * What can be sent, one file a kind. A new kind is a courier and its line below; waiting for answers, keeping the order
 * and giving back what failed are the outbox's. Secret chats need couriers of their own, which seal before they send.
 */
import type { Content } from "../types";
import type { Courier } from "./courier";
import { fileCourier } from "./files";
import { actionCourier, placeCourier, stickerCourier, trackCourier } from "./picked";
import { recordingCourier } from "./recordings";
import { textCourier } from "./text";

export type { Courier, Parcel } from "./courier";

export function courierFor(content: Content): Courier {
  const pick = (): unknown => {
    if ("sticker" in content) return stickerCourier;
    if ("place" in content) return placeCourier;
    if ("action" in content) return actionCourier;
    if ("track" in content) return trackCourier;
    if ("recording" in content) return recordingCourier;
    return content.files.length > 0 ? fileCourier : textCourier;
  };
  return pick() as Courier;
}
