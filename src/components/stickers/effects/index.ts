/**
 * Messages that come over the whole screen: what can be sent that way, the menu that offers it, and what plays it. The
 * window decides when something plays, and once for whom.
 */
import { lazySheet } from "@/platform/lazy";
import type { EffectMenuProps } from "./EffectMenu";

export { EffectLayer } from "./EffectLayer";
export { MessageEffect } from "./MessageEffect";
export {
  buildEffect,
  EFFECT_TEXT_LIMIT,
  EFFECTS,
  type EffectPayload,
  effectOfMessage,
  fitsEffectLimit,
} from "./payload";
export { useMenuTapGuard } from "./tap-guard";
export { type Move, useMove } from "./useMove";

export const EffectMenu = lazySheet<EffectMenuProps>(() => import("./EffectMenu"));
