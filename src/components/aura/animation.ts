import { on } from "@/lib/events";
import { readStored } from "@/lib/storage";
import { createStore } from "@/lib/store";

const KEY = "aura_anim";

/** Whether auras burn on this device or stand still; one listener for all avatars of a list. */
export const isAuraAnimated = createStore((readStored(`velk:setting:${KEY}`) ?? "1") === "1");

on("velk:setting", ({ key, value }) => {
  if (key === KEY) isAuraAnimated.set(value);
});
