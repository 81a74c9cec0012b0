import { createStore } from "@/platform/store";

/** False while letters of earlier pages are looked for: those are sent before new ones. */
export const gate = createStore(true);
