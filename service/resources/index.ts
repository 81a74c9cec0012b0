import type { Resource } from "../context";
import { account } from "./account";
import { bugReports } from "./bug-reports";
import { firstDay } from "./first-day";
import { graffiti } from "./graffiti";
import { keyTransfer } from "./key-transfer";
import { liveText } from "./live-text";
import { media } from "./media";
import { music } from "./music";
import { pictures } from "./pictures";
import { profiles } from "./profiles";
import { sessions } from "./sessions";
import { themes } from "./themes";
import { uploads } from "./uploads";

/** In this order: the first route that fits answers. */
export const resources: readonly Resource[] = [
  sessions,
  account,
  profiles,
  uploads,
  pictures,
  media,
  keyTransfer,
  themes,
  bugReports,
  liveText,
  music,
  graffiti,
  // answers what no other resource does: always the last
  firstDay,
];
