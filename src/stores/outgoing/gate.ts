import { createStore } from "@/platform/store";

/** Closed while it isn't known yet what an earlier page has left: that goes out first. */
export const gate = createStore(true);
