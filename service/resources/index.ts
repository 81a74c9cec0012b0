import type { Resource } from "../context";
import { account } from "./account";
import { firstDay } from "./first-day";
import { profiles } from "./profiles";
import { sessions } from "./sessions";

/** In this order: the first route that fits answers. */
export const resources: readonly Resource[] = [
  sessions,
  account,
  profiles,
  // answers what no other resource does: always the last
  firstDay,
];
